import { queryOptions } from "@tanstack/react-query";
import { loadTexts } from "@/i18n/config";
import { linkClient, type ClientAnswer } from "@/kernel/api/api-client";
import { errorItemsOf, failureStatus } from "@/kernel/api/failures";
import { optional, parse, readAnswer, record, text, type Infer, type Schema } from "@/kernel/api/record";
import { holdsSecret } from "@/kernel/cache/query-options";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { QueryParams } from "@/kernel/api/address";
import type { LinkPage } from "@/kernel/link-pages";
import { Organiser } from "./OrganiserMark";

/** What the server still tells of a link that no longer works. */
const ClosedHeader = record({
  organiser: optional(Organiser),
  event: optional(record({ name: text })),
  desk: optional(record({ kind: text })),
});

export interface ClosedLink extends Infer<typeof ClosedHeader> {
  /** A kind of link knows only one of the last three words for one that was turned off. */
  state: "expired" | "revoked" | "stopped" | "unavailable";
}

/** What a link opens. One that is closed, or that nobody made, is an answer too and no failure. */
export type TokenLinkView<Page> = { state: "active"; page: Page } | ClosedLink | { state: "not_found" };

const OWN_PATHS: Partial<Record<LinkPage, string>> = { "day-sheet": "day-sheets" };

export const linkPath = (kind: LinkPage, token: string): string =>
  `${OWN_PATHS[kind] ?? `links/${kind}`}/${encodeURIComponent(token)}`;

const readAhead = new Map<string, Promise<ClientAnswer<unknown>>>();

/** Asks for a page's link while the page's code is still on its way. */
export function readLinkAhead(kind: LinkPage, token: string): void {
  const answer = linkClient.get(linkPath(kind, token));
  answer.catch(() => {});
  readAhead.set(linkPath(kind, token), answer);
}

interface TokenLinkRead<Page> {
  kind: LinkPage;
  token: string;
  of: Schema<Page>;
  /** For a page that shows one of several days. */
  params?: QueryParams;
  /** The server's word for a link of this kind that the organiser has turned off. */
  stoppedAs?: "revoked" | "stopped";
  /** For a page that comes in slices: reads on to as much as was shown. */
  complete?: (page: Page, signal: AbortSignal) => Promise<Page>;
  /** The catalogues with which the page says that a link is closed, where they differ by the kind of desk. */
  closedCatalogues?: Partial<Record<string, string>>;
}

/** The read of a page's link, for `TokenPage`. */
export function tokenLinkQuery<Page>({
  kind,
  token,
  of,
  params,
  stoppedAs = "revoked",
  complete,
  closedCatalogues,
}: TokenLinkRead<Page>) {
  const path = linkPath(kind, token);
  return queryOptions({
    queryKey: params ? [...keyOfPath(path), params] : keyOfPath(path),
    async queryFn({ signal }): Promise<TokenLinkView<Page>> {
      if (!token) return { state: "not_found" };
      const answer = (!params && readAhead.get(path)) || linkClient.get(path, { params, signal });
      readAhead.delete(path);
      try {
        const page = readAnswer(of, await answer);
        return { state: "active", page: complete ? await complete(page, signal) : page };
      } catch (failure) {
        const { error, data } = errorItemsOf(failure)[0]?.meta ?? {};
        const state = (["expired", "unavailable", stoppedAs] as const).find((each) => error === `link_${each}`);
        if (state) {
          const header = parse(ClosedHeader, data);
          const catalogue = closedCatalogues?.[header.desk?.kind ?? ""];
          if (catalogue) await loadTexts([catalogue]);
          return { state, ...header };
        }
        if (error === "not_found" || failureStatus(failure) === 404) return { state: "not_found" };
        throw failure;
      }
    },
    // Coming back from the camera or another tab is no reason to risk a page that a failure would hide.
    refetchOnWindowFocus: false,
    ...holdsSecret,
  });
}
