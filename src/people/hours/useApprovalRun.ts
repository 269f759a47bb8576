/*
 * Starts, follows and stops the one approval run of an event. Both writes treat a refusal that
 * carries a run as an answer: the user gets a warning and the page follows that run. Other
 * failures are thrown on to the write's own failure handling.
 */
import { apiClient } from "@/kernel/api/api-client";
import { conflictCopyOf } from "@/kernel/api/failures";
import { parse, readAnswer } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { useHoursLabels } from "../useHoursLabels";
import { ApprovalRun, approvalRunQuery, currentRunQuery, hoursPath, isRunOpen, type HoursFilters } from "./hours";
import { useBackgroundWork } from "./useBackgroundWork";

/** The run that a refusal is about: one is going already, or has moved on. */
function runIn(failure: unknown): ApprovalRun {
  const copy = conflictCopyOf(failure);
  if (!copy) throw failure;
  return parse(ApprovalRun, copy);
}

/** Approves all hours that nothing speaks against, in the background: one run at a time, whoever has started it. */
export function useApprovalRun(eventId: string, filters: HoursFilters) {
  const { t, errorText } = useHoursLabels();
  const path = hoursPath(eventId);
  // Text instead of an object, so filters with equal values count as the same scope in each
  // render, and any changed value starts the search afresh.
  const scope = JSON.stringify([eventId, filters]);
  const { follow, ...run } = useBackgroundWork({
    scope,
    found: currentRunQuery(eventId),
    read: (id) => approvalRunQuery(eventId, id),
    isBusy: isRunOpen,
    // Runs when a run that was seen going has ended, since its approvals have changed the lines
    // and totals.
    onEnded: () => void refresh({ path }),
  });

  const start = useWrite({
    async write(asked: { filters: HoursFilters; scope: string }, attempt) {
      try {
        return readAnswer(
          ApprovalRun,
          await apiClient.post(`${path}/runs`, asked.filters, { ...attempt, keyInBody: true }),
        );
      } catch (failure) {
        const going = runIn(failure);
        showToast(t("errors.run_in_progress"), "warning");
        return going;
      }
    },
    // Uses the scope from the moment of the press. If the filters have changed while the request
    // was on its way, follow leaves the newer state alone.
    onSuccess: (started, asked) => follow(started, asked.scope),
    failure(failure) {
      // The run may have been created although the answer was lost, so the server is asked what
      // there is.
      run.searchAgain();
      return errorText(failure);
    },
  });

  const stop = useWrite({
    async write({ id }: ApprovalRun, attempt) {
      try {
        return readAnswer(ApprovalRun, await apiClient.post(`${path}/runs/${id}/stop`, undefined, attempt));
      } catch (failure) {
        const changed = runIn(failure);
        showToast(t("run.changed"), "warning");
        return changed;
      }
    },
    onSuccess: (stopped) => follow(stopped),
    failure: errorText,
  });

  return { ...run, start: () => start.start({ filters, scope }), isStarting: start.isPending, stop };
}
