import { QueryClientProvider } from "@tanstack/react-query";
import { Provider } from "react-redux";
import { RouterProvider } from "react-router";
import { PasskeyPromptAfterSignIn } from "@/auth/passkeys/PasskeyPromptAfterSignIn";
import { BankingAccountStatusProvider } from "@/banking/BankingAccountStatusProvider";
import { asyncComponent } from "@/kernel/async-component";
import { queryClient } from "@/kernel/cache/query-client";
import { appStore, useAppSelector } from "@/kernel/store/store";
import { createRouter } from "./routes";
import { guardCacheAcrossUsers } from "./services/cache-user-guard";
import { Walkthroughs } from "./Walkthroughs";

const OfflineQueries = asyncComponent(async () => (await import("@/kernel/cache/OfflineQueries")).OfflineQueries);
const OfflineNotice = asyncComponent(async () => (await import("@/kernel/cache/OfflineNotice")).OfflineNotice);

const SignedInOfflineQueries = () => useAppSelector((state) => !!state.auth.realUser) && <OfflineQueries />;

const router = createRouter();
guardCacheAcrossUsers(appStore, queryClient);

export const AppRoot = () => (
  <QueryClientProvider client={queryClient}>
    <Provider store={appStore}>
      <BankingAccountStatusProvider>
        <RouterProvider router={router} />
      </BankingAccountStatusProvider>
      <Walkthroughs />
      <PasskeyPromptAfterSignIn />
      <SignedInOfflineQueries />
      <OfflineNotice />
    </Provider>
  </QueryClientProvider>
);
