import { isAbortError, isPassingFailure, isVersionConflict, versionConflict } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { keepAnswer } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { lookBefore } from "@/kernel/form/check-unchanged";
import { fingerprint, notLongerThanUsual, useWrite, type Attempt, type WriteOptions } from "@/kernel/form/useWrite";
import { linkFailure } from "./page/link-failure";
import type { tokenLinkQuery, TokenLinkView } from "./token-link";

interface LinkActionOptions<Input, Answer, Page> extends Omit<
  WriteOptions<Input, Answer | undefined>,
  "write" | "refreshes"
> {
  link: ReturnType<typeof tokenLinkQuery<Page>>;
  /** Through `linkClient`. */
  write: (input: Input, attempt: Attempt) => Promise<Answer>;
  /** Tells by the page whether a change is there after all, although it failed: its answer may have been lost before. */
  isDone?: (page: Page, input: Input) => boolean;
  goesBy?: GoesBy<Page, Input>;
  /** What `goesBy` reads doesn't wait for a bad line, as on the road. */
  isUrgent?: boolean;
}

/**
 * What people go by when they agree to something, such as its time or price. Phones keep a page open for days: once it
 * says otherwise, they see that first, and nothing is sent.
 */
export type GoesBy<Page, Input> = (page: Page, input: Input) => unknown;

/**
 * Like `useLinkWrite`, for a change that isn't answered with the whole page: that is read again, whatever came of the
 * change.
 */
export function useLinkAction<Input, Answer, Page>(options: LinkActionOptions<Input, Answer, Page>) {
  const { link, write, isDone, goesBy, isUrgent, failure: ownWords, ...rest } = options;
  return useWrite<Input, Answer | undefined>({
    ...rest,
    failure: linkFailure(ownWords),
    async write(input, attempt) {
      try {
        if (goesBy) await checkStillSo(link, (page) => goesBy(page, input), { isUrgent });
        const answer = await write(input, attempt);
        await notLongerThanUsual(refresh({ queryKey: link.queryKey }));
        return answer;
      } catch (failure) {
        if (isAbortError(failure)) throw failure;
        const now = lookAgain(link);
        // Whoever was refused hears of it soon; only what nobody knows waits for the page.
        const isUnknown = isPassingFailure(failure) && !readRecord(failure).isUnsent;
        const view = await (isUnknown ? now : notLongerThanUsual(now));
        if (view?.state === "active" && isDone?.(view.page, input)) return undefined;
        // Drawn anew before the failure is told: a form that is gone by then can't tell it.
        await new Promise((drawn) => setTimeout(drawn));
        throw failure;
      }
    },
  });
}

async function readAnew<Page>({ queryKey, queryFn }: ReturnType<typeof tokenLinkQuery<Page>>) {
  const read = queryFn as (context: { signal?: AbortSignal }) => Promise<TokenLinkView<Page>>;
  const before = queryClient.getQueryState(queryKey)?.dataUpdatedAt;
  const view = await read({});
  const now = queryClient.getQueryState<TokenLinkView<Page>>(queryKey);
  // A read that has set out since knows better.
  const isLatest = now?.dataUpdatedAt === before && now?.fetchStatus === "idle";
  return isLatest ? keepAnswer(queryKey, view) : now?.data;
}

/** Reads the page again, which stays as it is where there is no connection. */
export const lookAgain = <Page>(link: ReturnType<typeof tokenLinkQuery<Page>>) =>
  readAnew(link).catch(() => queryClient.getQueryData<TokenLinkView<Page>>(link.queryKey));

/** As the server refuses what comes through a link that has closed. */
const linkClosed = (): Error =>
  Object.assign(new Error("This link has closed."), {
    isUnsent: true,
    response: { status: 410, data: { code: "link_revoked" } },
  });

/**
 * Refuses where the link has closed, or its page says something else by now. What that no longer has at all is the
 * server's to refuse.
 */
export async function checkStillSo<Page>(
  link: ReturnType<typeof tokenLinkQuery<Page>>,
  read: (page: Page) => unknown,
  { isUrgent = false } = {},
): Promise<void> {
  const readIn = (view?: TokenLinkView<Page>) => (view?.state === "active" ? read(view.page) : undefined);
  const seen = readIn(queryClient.getQueryData<TokenLinkView<Page>>(link.queryKey));
  const view = await lookBefore(readAnew(link), isUrgent);
  if (view && view.state !== "active") throw linkClosed();
  const now = readIn(view);
  if (now !== undefined && fingerprint(now) !== fingerprint(seen)) throw versionConflict({});
}

/** The same for a second page that the screen may show beside the one that was changed. */
export const lookAgainIfShown = <Page>(link: ReturnType<typeof tokenLinkQuery<Page>>): unknown =>
  queryClient.getQueryState(link.queryKey) && lookAgain(link);

interface FieldChanges<Page, Answer> {
  link: ReturnType<typeof tokenLinkQuery<Page>>;
  changes: object;
  /** All fields as they were when the editing began, and the version of that time. */
  seen: Record<string, unknown>;
  version: number;
  nowIn: (page: Page) => { fields: Record<string, unknown>; version: number } | undefined;
  send: (version: number) => Promise<Answer>;
}

/** Saves some fields of a record. What others have changed in it isn't in the way, unless it is the same field. */
export async function saveFields<Page, Answer>(change: FieldChanges<Page, Answer>): Promise<Answer> {
  const { link, changes, seen, version, nowIn, send } = change;
  try {
    return await send(version);
  } catch (failure) {
    const view = isVersionConflict(failure) ? await lookAgain(link) : undefined;
    const now = view?.state === "active" ? nowIn(view.page) : undefined;
    if (!now || Object.keys(changes).some((name) => (now.fields[name] ?? "") !== (seen[name] ?? ""))) throw failure;
    return send(now.version);
  }
}
