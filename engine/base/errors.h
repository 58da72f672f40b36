#pragma once
// Errors that the game throws on purpose and the boundary that catches them.

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>

namespace engine {

// The base of our own errors. TypeName stands in logs and reports, so it is part of what a reader sees.
class Error : public std::exception {
 public:
  explicit Error(std::string message) : _message(std::move(message)) {}
  const char* what() const noexcept override { return _message.c_str(); }
  virtual const char* TypeName() const { return "Error"; }

 private:
  std::string _message;
};

#define ENGINE_ERROR(Name, Base)                            \
  class Name : public Base {                                \
   public:                                                  \
    using Base::Base;                                       \
    const char* TypeName() const override { return #Name; } \
  }

ENGINE_ERROR(ArgumentError, Error);
ENGINE_ERROR(InvalidOperation, Error);
ENGINE_ERROR(InvalidTransition, InvalidOperation);
ENGINE_ERROR(NullReference, Error);
ENGINE_ERROR(KeyNotFound, Error);
ENGINE_ERROR(FormatError, Error);
ENGINE_ERROR(IoError, Error);
ENGINE_ERROR(ContentError, Error);

// Not a failure: somebody no longer wants the result. Never reported.
class Cancelled : public Error {
 public:
  Cancelled() : Error("The operation was cancelled.") {}
  const char* TypeName() const override { return "Cancelled"; }
};

std::string TypeNameOf(const std::type_info& type);  // as a reader writes it
std::string TypeNameOf(const std::exception_ptr& error);
std::string MessageOf(const std::exception_ptr& error);
bool IsCancellation(const std::exception_ptr& error);

// Writes the error to the log with where it happened; a cancellation is left out.
void LogError(std::string_view where, const std::exception_ptr& error);

// Runs the work; an error is logged and ends only this work. True when it came to its end.
template <class Work>
bool Guard(std::string_view where, Work&& work) {
  try {
    work();
    return true;
  } catch (...) {
    LogError(where, std::current_exception());
    return false;
  }
}

}  // namespace engine
