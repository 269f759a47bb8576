{
  "targets": [
    {
      "target_name": "mac-auth",
      "sources": ["mac-auth.mm"],
      "defines": ["NAPI_VERSION=8"],
      "libraries": ["-framework AppKit", "-framework AuthenticationServices"],
      "xcode_settings": {
        "CLANG_ENABLE_OBJC_ARC": "YES",
        "MACOSX_DEPLOYMENT_TARGET": "12.0"
      }
    }
  ]
}
