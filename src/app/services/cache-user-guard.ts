import type { QueryClient } from "@tanstack/react-query";
import { runUserChangeSteps } from "@/kernel/session/sign-out-steps";
import type { AppStore } from "@/kernel/store/store";

/** Forgets the changes that a user sent: those still under way as soon as they settle, with whatever they cached. */
function forgetMutations(client: QueryClient): void {
  const cache = client.getMutationCache();
  const pending = new Set<object>();
  for (const mutation of cache.getAll()) {
    if (mutation.state.status === "pending") pending.add(mutation);
    else cache.remove(mutation);
  }
  if (!pending.size) return;
  const stop = cache.subscribe(({ type, mutation }) => {
    if (type !== "updated" || mutation.state.status === "pending" || !pending.delete(mutation)) return;
    cache.remove(mutation);
    setTimeout(() => void client.resetQueries());
    if (!pending.size) stop();
  });
}

/**
 * Sees every user go and the next one come, however the session ended, so that nothing of one user's stays in the query
 * cache for the next, nor in what has its step in `onUserChange`. It acts before any page is drawn again.
 */
export function guardCacheAcrossUsers(store: AppStore, client: QueryClient): void {
  const signedInId = () => store.getState().auth.realUser?.id ?? null;
  let knownId = signedInId();
  let lastUserId = knownId;
  store.subscribe(() => {
    const id = signedInId();
    const hasLeft = knownId !== null && knownId !== id;
    const hasAnotherCome = !!id && !!lastUserId && id !== lastUserId;
    knownId = id;
    lastUserId = id ?? lastUserId;
    if (hasLeft || hasAnotherCome) runUserChangeSteps(hasAnotherCome);
    if (!hasLeft) return;
    forgetMutations(client);
    client.getQueryCache().clear();
  });
}
