/*
 * Sets up the page as the module loads, then renders the app around a single router. The
 * module-level calls run once, before `AppRoot` first renders and thus before the router exists.
 * `AppRoot` shows the loader until the router is initialized, and meanwhile listens for links
 * whose pages can be fetched early.
 */
import "./main.css";
import { QueryClientProvider } from "@tanstack/react-query";
import { useEffect, useState, useSyncExternalStore } from "react";
import { RouterProvider } from "react-router";
import { PasskeyPromptAfterSignIn } from "@/auth/passkeys/PasskeyPromptAfterSignIn";
import { BankingAccountStatusProvider } from "@/banking/BankingAccountStatusProvider";
import { ScaPromptHost } from "@/banking/security/ScaPromptHost";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { asyncComponent } from "@/kernel/async-component";
import { OfflineNotice } from "@/kernel/cache/OfflineNotice";
import { queryClient } from "@/kernel/cache/query-client";
import { appConfig } from "@/kernel/config";
import { getLocalCurrency } from "@/kernel/format/local-currency";
import { PreLoader } from "@/kernel/frame/PreLoader";
import { appStore, useAppSelector } from "@/kernel/store/store";
import { keepFocus } from "@/kit/browser/lasting-focus";
import { dropStrayClicks } from "@/kit/browser/stray-clicks";
import { ownPicturesAt } from "@/kit/html/outside-pictures";
import { allowPlayers } from "@/kit/html/players";
import { loadFrame } from "./load-frame";
import { createRouter, prefetchPage } from "./routes";
import { guardCacheAcrossUsers } from "./services/cache-user-guard";
import { Walkthroughs } from "./Walkthroughs";

const OfflineQueries = asyncComponent(async () => (await import("@/kernel/cache/OfflineQueries")).OfflineQueries);

/**
 * Reducing the user to a boolean means that only signing in or out matters here, not other changes
 * to the user.
 */
const SignedInOfflineQueries = () => useAppSelector((state) => !!state.auth.realUser) && <OfflineQueries />;

guardCacheAcrossUsers(appStore, queryClient);
dropStrayClicks();
keepFocus();
ownPicturesAt([
  appConfig.API_BASE,
  appConfig.CDN_URL,
  appConfig.ASSET_URL,
  ...appConfig.SERVER_HOSTS.split(",").map((host) => `https://${host.trim()}`),
]);
// For scripts that are added to the page.
Object.assign(window, { getLocalCurrency });
// A comma-separated list, with spaces allowed around each host. Hosts are passed bare, unlike the
// server hosts above, which get their scheme added.
allowPlayers(appConfig.PLAYER_HOSTS.split(",").map((host) => host.trim()));

/**
 * Reads the path when called, so it follows the address at that moment.
 */
export const prefetchThisPage = () => prefetchPage(location.pathname);

function start() {
  // Who seems to be signed in gets the frame while the server is asked.
  if (getCookie(SESSION_COOKIE)) void loadFrame();
  // The frame's load isn't awaited, so it and the router's first work overlap.
  return createRouter();
}

/** The page behind a link is fetched as soon as the pointer or the focus reaches the link. */
function prefetchLinkedPages() {
  function look({ target }: Event) {
    // The event often hits an icon or text inside the link, so the link is looked up from there.
    // Only paths starting with "/" count.
    const link = target instanceof Element && target.closest("a[href^='/']");
    // Moving between a link's children fires `pointerover` again, so `prefetchPage` gets the same
    // path repeatedly. The query and hash are left out.
    if (link instanceof HTMLAnchorElement) prefetchPage(link.pathname);
  }
  // Both events bubble, unlike `pointerenter` and `focus`, so listeners on the window also serve
  // links that are rendered later.
  const signs = ["pointerover", "focusin"];
  for (const sign of signs) addEventListener(sign, look);
  return () => signs.forEach((sign) => removeEventListener(sign, look));
}

export function AppRoot() {
  // `start` is passed, not called: React runs it for the first render only, and later renders keep
  // the same router.
  const [router] = useState(start);
  // The router would draw its first page in slices, with the loader's animation in between, and take a fifth longer.
  const hasPage = useSyncExternalStore(router.subscribe, () => router.state.initialized);
  useEffect(prefetchLinkedPages, []);
  // The prompts and notices stand beside the page rather than in it, so they stay mounted when the
  // loader gives way and when the route changes.
  return (
    <QueryClientProvider client={queryClient}>
      <BankingAccountStatusProvider>
        {hasPage ? <RouterProvider router={router} /> : <PreLoader />}
      </BankingAccountStatusProvider>
      <ScaPromptHost />
      <Walkthroughs />
      <PasskeyPromptAfterSignIn />
      <SignedInOfflineQueries />
      <OfflineNotice />
    </QueryClientProvider>
  );
}
