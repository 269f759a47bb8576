// The system's sign-in sheet and Sign in with Apple, for the shell on macOS; sign-in/mac-auth.ts holds the interface.
// Everything runs on the main thread, which the shell's script shares with the system's windows.
#import <AppKit/AppKit.h>
#import <AuthenticationServices/AuthenticationServices.h>
#include <node_api.h>

#include <string>

typedef void (^Answer)(NSString *outcome, NSDictionary<NSString *, NSString *> *credential);

static NSString *const kCancelled = @"cancelled";

static NSString *TextOf(napi_env env, napi_value value) {
  size_t length = 0;
  if (napi_get_value_string_utf8(env, value, nullptr, 0, &length) != napi_ok) return @"";
  std::string text(length + 1, '\0');
  napi_get_value_string_utf8(env, value, &text[0], text.size(), &length);
  return [NSString stringWithUTF8String:text.c_str()] ?: @"";
}

static napi_value ValueOf(napi_env env, NSString *text) {
  napi_value value;
  if (text) napi_create_string_utf8(env, text.UTF8String, NAPI_AUTO_LENGTH, &value);
  else napi_get_null(env, &value);
  return value;
}

static void CallScript(napi_env env, napi_value callback, void *, void *data) {
  NSDictionary *answer = CFBridgingRelease(data);
  if (!env) return;
  napi_value args[2] = {ValueOf(env, answer[@"outcome"]), ValueOf(env, nil)};
  NSDictionary<NSString *, NSString *> *credential = answer[@"credential"];
  if (credential) napi_create_object(env, &args[1]);
  for (NSString *name in credential) napi_set_named_property(env, args[1], name.UTF8String, ValueOf(env, credential[name]));
  napi_value receiver;
  napi_get_undefined(env, &receiver);
  napi_call_function(env, receiver, callback, 2, args, nullptr);
}

/** A block that calls the script's callback once; nil, with an error thrown, when that is no function. */
static Answer AnswerThrough(napi_env env, napi_value callback) {
  napi_threadsafe_function made;
  if (napi_create_threadsafe_function(env, callback, nullptr, ValueOf(env, @"mac-auth"), 0, 1, nullptr, nullptr, nullptr,
                                      CallScript, &made) != napi_ok) {
    napi_throw_type_error(env, nullptr, "A callback is required");
    return nil;
  }
  napi_unref_threadsafe_function(env, made);
  __block napi_threadsafe_function function = made;
  return ^(NSString *outcome, NSDictionary<NSString *, NSString *> *credential) {
    if (!function) return;
    NSMutableDictionary *answer = [NSMutableDictionary new];
    answer[@"outcome"] = outcome;
    answer[@"credential"] = credential;
    napi_call_threadsafe_function(function, (void *)CFBridgingRetain(answer), napi_tsfn_nonblocking);
    napi_release_threadsafe_function(function, napi_tsfn_release);
    function = nullptr;
  };
}

/** One sign-in under way. The system holds its delegates weakly, so `running` keeps each until it ends. */
@interface KSRSignIn : NSObject <ASWebAuthenticationPresentationContextProviding,
                                 ASAuthorizationControllerPresentationContextProviding, ASAuthorizationControllerDelegate>
@property(nonatomic, readonly) uint32_t handle;
@property(nonatomic, copy) Answer answer;
@property(nonatomic, strong) ASWebAuthenticationSession *sheet;
@property(nonatomic, strong) ASAuthorizationController *controller;
@end

static NSMutableDictionary<NSNumber *, KSRSignIn *> *running;

@implementation KSRSignIn

- (instancetype)initWithAnswer:(Answer)answer {
  static uint32_t lastHandle = 0;
  if ((self = [super init])) {
    _handle = ++lastHandle;
    _answer = [answer copy];
    running[@(_handle)] = self;
  }
  return self;
}

- (void)endWith:(NSString *)outcome credential:(NSDictionary<NSString *, NSString *> *)credential {
  self.answer(outcome, credential);
  [running removeObjectForKey:@(self.handle)];
}

- (ASPresentationAnchor)frontWindow {
  return NSApp.keyWindow ?: NSApp.mainWindow ?: NSApp.windows.firstObject;
}

- (ASPresentationAnchor)presentationAnchorForWebAuthenticationSession:(ASWebAuthenticationSession *)session {
  return [self frontWindow];
}

- (ASPresentationAnchor)presentationAnchorForAuthorizationController:(ASAuthorizationController *)controller {
  return [self frontWindow];
}

- (void)authorizationController:(ASAuthorizationController *)controller
    didCompleteWithAuthorization:(ASAuthorization *)authorization {
  id given = authorization.credential;
  ASAuthorizationAppleIDCredential *account = [given isKindOfClass:ASAuthorizationAppleIDCredential.class] ? given : nil;
  NSData *bytes = account.identityToken;
  NSString *token = bytes ? [[NSString alloc] initWithData:bytes encoding:NSUTF8StringEncoding] : nil;
  if (!token) return [self endWith:nil credential:nil];
  // Apple tells the name at the first sign-in only.
  [self endWith:nil
      credential:@{
        @"identityToken" : token,
        @"givenName" : account.fullName.givenName ?: @"",
        @"familyName" : account.fullName.familyName ?: @"",
      }];
}

- (void)authorizationController:(ASAuthorizationController *)controller didCompleteWithError:(NSError *)error {
  [self endWith:error.code == ASAuthorizationErrorCanceled ? kCancelled : error.localizedDescription credential:nil];
}

@end

// (address, callback scheme, presentation, callback): answers the sheet's handle.
static napi_value StartWebAuthSession(napi_env env, napi_callback_info call) {
  size_t count = 4;
  napi_value args[4];
  napi_get_cb_info(env, call, &count, args, nullptr, nullptr);
  NSURL *url = [NSURL URLWithString:TextOf(env, args[0])];
  if (![url.scheme isEqualToString:@"https"] && ![url.scheme isEqualToString:@"http"]) {
    napi_throw_type_error(env, nullptr, "The sheet shows web addresses only");
    return nullptr;
  }
  Answer answer = AnswerThrough(env, args[3]);
  if (!answer) return nullptr;

  KSRSignIn *signIn = [[KSRSignIn alloc] initWithAnswer:answer];
  const uint32_t handle = signIn.handle;
  NSString *scheme = TextOf(env, args[1]);
  signIn.sheet = [[ASWebAuthenticationSession alloc]
            initWithURL:url
      callbackURLScheme:scheme.length > 0 ? scheme : nil
      completionHandler:^(NSURL *, NSError *error) {
        const bool wasLeft = !error || error.code == ASWebAuthenticationSessionErrorCodeCanceledLogin;
        dispatch_async(dispatch_get_main_queue(), ^{
          [running[@(handle)] endWith:wasLeft ? kCancelled : error.localizedDescription credential:nil];
        });
      }];
  signIn.sheet.presentationContextProvider = signIn;
  if (![signIn.sheet start]) {
    [signIn endWith:nil credential:nil];
    napi_throw_error(env, nullptr, "The system did not open the sheet");
    return nullptr;
  }
  napi_value result;
  napi_create_uint32(env, handle, &result);
  return result;
}

// (handle)
static napi_value CancelWebAuthSession(napi_env env, napi_callback_info call) {
  size_t count = 1;
  napi_value given;
  uint32_t handle = 0;
  napi_get_cb_info(env, call, &count, &given, nullptr, nullptr);
  napi_get_value_uint32(env, given, &handle);
  KSRSignIn *signIn = running[@(handle)];
  [signIn.sheet cancel];
  [signIn endWith:kCancelled credential:nil];
  return nullptr;
}

// (hashed nonce, presentation, callback)
static napi_value SignInWithApple(napi_env env, napi_callback_info call) {
  size_t count = 3;
  napi_value args[3];
  napi_get_cb_info(env, call, &count, args, nullptr, nullptr);
  Answer answer = AnswerThrough(env, args[2]);
  if (!answer) return nullptr;

  ASAuthorizationAppleIDRequest *request = [[ASAuthorizationAppleIDProvider new] createRequest];
  request.requestedScopes = @[ ASAuthorizationScopeFullName, ASAuthorizationScopeEmail ];
  request.nonce = TextOf(env, args[0]);
  KSRSignIn *signIn = [[KSRSignIn alloc] initWithAnswer:answer];
  signIn.controller = [[ASAuthorizationController alloc] initWithAuthorizationRequests:@[ request ]];
  signIn.controller.delegate = signIn;
  signIn.controller.presentationContextProvider = signIn;
  [signIn.controller performRequests];
  return nullptr;
}

static void Offer(napi_env env, napi_value exports, const char *name, napi_callback operation) {
  napi_value function;
  napi_create_function(env, name, NAPI_AUTO_LENGTH, operation, nullptr, &function);
  napi_set_named_property(env, exports, name, function);
}

NAPI_MODULE_INIT() {
  running = [NSMutableDictionary new];
  Offer(env, exports, "startWebAuthSession", StartWebAuthSession);
  Offer(env, exports, "cancelWebAuthSession", CancelWebAuthSession);
  Offer(env, exports, "signInWithApple", SignInWithApple);
  return exports;
}
