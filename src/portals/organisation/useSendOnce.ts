import { useRef } from "react";
import { isPassingFailure, ShownFailure } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { organisationLinkQuery, type OrganisationPage } from "./organisation-link";

interface SendOnceOptions<Made> {
  token: string;
  /** What a request has made, as the page shows it. */
  findIn: (page: OrganisationPage, requestKey: string) => Made | undefined;
  /** Says that the first one is there, as it was first sent. */
  firstArrived: (made: Made) => string;
}

/**
 * Sends an order or a booking. After a lost answer the page tells whether it has arrived; so it does before a changed
 * one is sent in its place, or both would count.
 */
export function useSendOnce<Made>({ token, findIn, firstArrived }: SendOnceOptions<Made>) {
  const unsure = useRef<string>(undefined);

  async function look(key: string): Promise<Made | undefined> {
    const view = await queryClient.fetchQuery({ ...organisationLinkQuery(token), staleTime: 0, retry: false });
    return view.state === "active" ? findIn(view.page, key) : undefined;
  }

  return async function sendOnce(key: string, send: () => Promise<Made>): Promise<Made> {
    const before = unsure.current;
    if (before && before !== key) {
      const made = await look(before);
      unsure.current = undefined;
      if (made) throw new ShownFailure(firstArrived(made));
    }
    try {
      const made = await send();
      unsure.current = undefined;
      return made;
    } catch (failure) {
      if (!isPassingFailure(failure)) throw failure;
      unsure.current = key;
      const made = await look(key).catch(() => undefined);
      if (!made) throw failure;
      unsure.current = undefined;
      return made;
    }
  };
}
