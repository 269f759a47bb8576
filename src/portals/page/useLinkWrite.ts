import { isAbortError, isNetworkFailure, isOutcomeUnknown } from "@/kernel/api/failures";
import { keepAnswer } from "@/kernel/cache/patch";
import { refresh } from "@/kernel/cache/refresh";
import { notLongerThanUsual, useWrite, type Attempt, type WriteOptions } from "@/kernel/form/useWrite";
import type { tokenLinkQuery } from "../token-link";
import { checkStillSo, lookAgain, type GoesBy } from "../useLinkAction";
import { linkFailure } from "./link-failure";

interface LinkWriteOptions<Input, Page> extends Omit<WriteOptions<Input, Page | undefined>, "write" | "refreshes"> {
  link: ReturnType<typeof tokenLinkQuery<Page>>;
  /** Through `linkClient`. It answers with the whole page anew, or with nothing, and then the page is read again. */
  write: (input: Input, attempt: Attempt) => Promise<Page | undefined>;
  /** Reads again what else the screen shows of the same things. */
  readOthers?: () => unknown;
  /** For a press without a form: where no answer came, the page is read again, and tells by this whether it is through. */
  isDone?: (page: Page, input: Input) => boolean;
  goesBy?: GoesBy<Page, Input>;
}

/**
 * A change by somebody whom a link let in. A refusal reads the page again, which may find the link closed; without a
 * connection the page stays as it is, and the same try can be repeated.
 */
export function useLinkWrite<Input, Page>({
  link,
  write,
  readOthers,
  isDone,
  goesBy,
  failure,
  ...options
}: LinkWriteOptions<Input, Page>) {
  const { queryKey } = link;
  return useWrite<Input, Page | undefined>({
    ...options,
    failure: linkFailure(failure),
    async write(input, attempt) {
      try {
        if (goesBy) await checkStillSo(link, (page) => goesBy(page, input));
        const page = await write(input, attempt);
        if (page) await keepAnswer(queryKey, { state: "active", page });
        else await notLongerThanUsual(refresh({ queryKey }));
        readOthers?.();
        return page;
      } catch (failure) {
        if (isAbortError(failure)) throw failure;
        if (isDone && isOutcomeUnknown(failure)) {
          readOthers?.();
          const view = await lookAgain(link);
          if (view?.state === "active" && isDone(view.page, input)) return view.page;
        } else if (!isNetworkFailure(failure)) {
          readOthers?.();
          await notLongerThanUsual(refresh({ queryKey }));
          // Drawn anew before the failure is told: a form that is gone by then can't tell it.
          await new Promise((drawn) => setTimeout(drawn));
        }
        throw failure;
      }
    },
  });
}
