import "./main.css";
import { QueryClientProvider } from "@tanstack/react-query";
import { useState } from "react";
import { RouterProvider } from "react-router";
import { PasskeyPromptAfterSignIn } from "@/auth/passkeys/PasskeyPromptAfterSignIn";
import { BankingAccountStatusProvider } from "@/banking/BankingAccountStatusProvider";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { asyncComponent } from "@/kernel/async-component";
import { OfflineNotice } from "@/kernel/cache/OfflineNotice";
import { queryClient } from "@/kernel/cache/query-client";
import { appStore, useAppSelector } from "@/kernel/store/store";
import { loadSignedInLayer } from "./RootLayout";
import { createRouter } from "./routes";
import { guardCacheAcrossUsers } from "./services/cache-user-guard";
import { Walkthroughs } from "./Walkthroughs";

const OfflineQueries = asyncComponent(async () => (await import("@/kernel/cache/OfflineQueries")).OfflineQueries);

const SignedInOfflineQueries = () => useAppSelector((state) => !!state.auth.realUser) && <OfflineQueries />;

guardCacheAcrossUsers(appStore, queryClient);

function start() {
  // Who seems to be signed in gets the frame while the server is asked.
  if (getCookie(SESSION_COOKIE)) void loadSignedInLayer();
  return createRouter();
}

export function AppRoot() {
  const [router] = useState(start);
  return (
    <QueryClientProvider client={queryClient}>
      <BankingAccountStatusProvider>
        <RouterProvider router={router} />
      </BankingAccountStatusProvider>
      <Walkthroughs />
      <PasskeyPromptAfterSignIn />
      <SignedInOfflineQueries />
      <OfflineNotice />
    </QueryClientProvider>
  );
}
