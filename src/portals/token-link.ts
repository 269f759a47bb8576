import { queryOptions } from "@tanstack/react-query";
import { loadTexts } from "@/i18n/config";
import { linkClient, type ClientAnswer } from "@/kernel/api/api-client";
import { failureCode, failureDetails, failureStatus } from "@/kernel/api/failures";
import {
  contentOf,
  oneOrNull,
  optional,
  parse,
  readAnswer,
  record,
  text,
  type Infer,
  type Schema,
} from "@/kernel/api/record";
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

/** An answer may say itself that there is no page any more. */
const AnsweredState = record({
  state: oneOrNull("closed", "expired", "revoked", "stopped", "unavailable", "not_found"),
  closed: optional(ClosedHeader),
});

export interface ClosedLink extends Infer<typeof ClosedHeader> {
  /** A kind of link knows only one of the last two words for one that was turned off. */
  state: "expired" | "revoked" | "stopped";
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
  /** The server's one word for a link of this kind that the organiser has turned off, where it keeps to one. */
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
  stoppedAs,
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
      async function closedLink(word: string, header: Infer<typeof ClosedHeader>): Promise<ClosedLink> {
        const catalogue = closedCatalogues?.[header.desk?.kind ?? ""];
        if (catalogue) await loadTexts([catalogue]);
        return { state: word === "expired" ? word : (stoppedAs ?? "revoked"), ...header };
      }
      try {
        const sent = await answer;
        const content = contentOf(sent.data);
        const { state, closed } = parse(AnsweredState, content);
        if (state === "not_found") return { state };
        if (state) return await closedLink(state, closed ?? parse(ClosedHeader, content));
        const page = readAnswer(of, sent);
        return { state: "active", page: complete ? await complete(page, signal) : page };
      } catch (failure) {
        const code = failureCode(failure);
        const header = parse(ClosedHeader, failureDetails(failure).data);
        const words = ["expired", "unavailable", ...(stoppedAs ? [stoppedAs] : ["revoked", "stopped"])];
        const word = words.find((each) => code === `link_${each}`);
        if (word) return closedLink(word, header);
        if (code === "not_found" || failureStatus(failure) === 404) return { state: "not_found" };
        // Each form has a word of its own for taking no more applications.
        if (kind.endsWith("-application") && header.event) return closedLink("closed", header);
        throw failure;
      }
    },
    // Coming back from the camera or another tab is no reason to risk a page that a failure would hide.
    refetchOnWindowFocus: false,
    ...holdsSecret,
  });
}
