import { apiClient } from "@/kernel/api/api-client";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { useAppSelector } from "@/kernel/store/store";
import { connectWalkthroughs } from "@/kit/walkthrough/seen-walkthroughs";
import { WalkthroughHost } from "@/kit/walkthrough/WalkthroughHost";

connectWalkthroughs({ http: apiClient, sessionCookie: () => getCookie(SESSION_COOKIE) });

/** The kit's walkthrough host, told who is signed in once that is known. */
export function Walkthroughs() {
  const ownerId = useAppSelector(({ auth }) => (auth.checked ? (auth.user?.id ?? null) : undefined));
  return <WalkthroughHost sessionOwnerId={ownerId} />;
}
