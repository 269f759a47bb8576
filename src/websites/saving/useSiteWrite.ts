import { useTranslation } from "react-i18next";
import { failureStatus, isAbortError, isNetworkFailure, isPassingFailure } from "@/kernel/api/failures";
import { isVersionConflict, ShownFailure } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import {
  LOST_ANSWER_WAIT_MS,
  notLongerThanUsual,
  useWrite,
  type Write,
  type WriteOptions,
} from "@/kernel/form/useWrite";
import { afterPaint } from "@/kit/browser/after-paint";
import { sitePath, siteQuery } from "../sites/site-queries";
import type { Site } from "../sites/site-records";
import { addWrite, dropWrites, failedTwin, failWrite, finishWrite, inLine } from "./site-writes";
import { isChange, isForVisitors, newAttempt, siteWrites, type SiteWrite } from "./site-writes";
import { ReloadedError } from "./versioned-write";

interface SiteWriteOptions<Input, Answer> extends WriteOptions<Input, Answer> {
  brandId: string;
  siteId: string;
  /** What is written ("pages", "site"…): discarding unsaved changes clears the failed writes of a kind. */
  kind: string;
  /** Writes with the same scope run one after another, each with the version that the one before has left. */
  scope?: string;
}

/**
 * `useWrite` for everything in the website editor: `useSaveStatus` tells of the write, and offers it again after a
 * failure, even once its component is gone. An input that changes a record is a `RecordChange`.
 */
export function useSiteWrite<Input = void, Answer = unknown>(options: SiteWriteOptions<Input, Answer>) {
  const { brandId, siteId, kind, scope, write, failure: words, ...rest } = options;
  const { t } = useTranslation("websiteBuilder");

  const run: Write<Input, Answer> = useWrite<Input, Answer>({
    ...rest,
    failure(failure, input) {
      if (isVersionConflict(failure)) return t("conflict.fallback");
      if (typeof words === "function") return words(failure, input);
      return typeof words === "string" ? { otherwise: words } : words;
    },
    async write(input) {
      // Only a write that may have been carried out passes its key on.
      const attempt = failedTwin({ siteId, kind, input })?.attempt ?? newAttempt();
      const retry = (left: unknown) => run(left as Input);
      const entry: SiteWrite = {
        siteId,
        kind,
        input,
        attempt,
        state: "running",
        canRetry: true,
        isCutOff: false,
        retry,
      };
      addWrite(entry);
      try {
        const send = () =>
          write(input, attempt).catch((failure: unknown) => {
            // The server knows it by its key. Without a connection, it waits until that is back.
            if (!isNetworkFailure(failure) || readRecord(failure).isHarmless) throw failure;
            return write(input, attempt);
          });
        const answer = await (scope ? inLine(`${siteId}:${scope}`, send) : send());
        if (isForVisitors(entry))
          queryClient.setQueryData<Site>(
            siteQuery(brandId, siteId).queryKey,
            (site) => site && { ...site, hasUnpublishedChanges: true },
          );
        finishWrite(entry);
        return answer;
      } catch (failure) {
        const isHeldBack = isAbortError(failure) || failure instanceof ShownFailure;
        // Whoever has to sign in first comes back to it.
        const canRetry = !isHeldBack && (isPassingFailure(failure) || failureStatus(failure) === 401);
        // What a colleague has deleted leaves the lists, and the changes to it have nowhere to go. Its form is gone before
        // the failure is told, so that a toast tells it.
        const isGone = failureStatus(failure) === 404;
        // Nor can a list be put in order before it shows what a colleague has added or deleted.
        const isOutdated = failureStatus(failure) === 409 && !isChange(input);
        // Whoever changes it again after a lost answer builds on their own save, which is nobody else's.
        const mayBeSaved = isPassingFailure(failure) && isChange(input);
        if (isGone || isOutdated || mayBeSaved)
          await notLongerThanUsual(
            refresh({ path: sitePath(brandId, siteId) }).then(
              () => new Promise<void>((drawn) => void afterPaint(drawn)),
            ),
            mayBeSaved ? LOST_ANSWER_WAIT_MS : undefined,
          );
        // Of what was refused, only unsaved changes are left; there is nothing to try again.
        if (isGone || failure instanceof ReloadedError || !(canRetry || isChange(input)))
          dropWrites((each) => each === entry);
        else failWrite(entry, { canRetry, isCutOff: isNetworkFailure(failure), failure });
        throw failure;
      } finally {
        const isBusy = siteWrites().some((each) => each.siteId === siteId && each.state === "running");
        // The site's version and what is left to publish follow its writes.
        const { queryKey } = siteQuery(brandId, siteId);
        if (!isBusy) void queryClient.invalidateQueries({ queryKey, exact: true });
      }
    },
  });
  return run;
}
