/*
 * Offers the actions that fit an experiment's status, runs them and supplies the dialogs they
 * need. useExperimentMutations holds the two writes, a transition and a removal, and
 * useExperimentActions turns them into buttons. Ending an experiment takes a detour: its action
 * only stores the experiment in state, which opens the dialog for the reason, and confirming that
 * runs the transition. The caller has to render the returned dialogs, or neither the confirmations
 * nor the question for the reason can appear.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isVersionConflict } from "@/kernel/api/failures";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useWrite } from "@/kernel/form/useWrite";
import type { Action } from "@/kit/actions/Actions";
import type { Experiment, ExperimentAction } from "./experiment";
import { EventExperimentsService, experimentQuery, experimentsQuery } from "./experiments-service";

function useExperimentMutations(eventId: string, onRemoved?: () => unknown) {
  const { t } = useTranslation("experiments");
  const client = useQueryClient();
  const keyOf = ({ id }: Experiment) => experimentQuery(eventId, id).queryKey;
  // Both writes name only the list for refreshing; each takes care of the cached detail itself
  // when it succeeds.
  const shared = {
    refreshes: { queryKey: experimentsQuery(eventId).queryKey },
    failure: { version_conflict: t("conflict") },
  };
  const transition = useWrite({
    ...shared,
    write: ([{ id, revision }, action, reason]: [Experiment, ExperimentAction, string?]) =>
      EventExperimentsService.transition(eventId, id, action, revision, reason),
    confirm: ([, action]) =>
      action === "start"
        ? { title: t("start.title"), message: t("start.message"), confirmLabel: t("actions.start") }
        : undefined,
    // The answer replaces the cached detail, so the next action starts from the new revision and
    // not from the one just used up.
    onSuccess: (answer) => client.setQueryData(keyOf(answer), answer),
    success: (_, [, action]) => t(`done.${action}`),
  });
  const remove = useWrite({
    ...shared,
    write: ({ id, revision }: Experiment) => EventExperimentsService.remove(eventId, id, revision),
    confirm: ({ name }) => ({
      title: t("delete.title"),
      message: t("delete.message", { name }),
      confirmLabel: t("actions.delete"),
      tone: "danger",
    }),
    async onSuccess(_, experiment) {
      // The caller gets to leave the experiment's page first. If the cache entry went while the
      // page still used it, the page could ask for the deleted experiment again.
      await onRemoved?.();
      client.removeQueries({ queryKey: keyOf(experiment) });
    },
    success: t("done.delete"),
  });
  return {
    transition: (experiment: Experiment, action: ExperimentAction, reason?: string) =>
      transition([experiment, action, reason]),
    remove,
    isMutating: transition.isPending || remove.isPending,
    dialog: transition.dialog || remove.dialog,
  };
}

/** In a state that is new to the page, nothing is offered. */
const NEXT_STEPS: Partial<Record<string, ExperimentAction>> = { draft: "start", running: "pause", paused: "resume" };
/**
 * A running experiment has to be paused or completed before it can be deleted.
 */
const DELETABLE = ["draft", "paused", "completed"];

/** What can be done with an experiment as it stands, for the list's menu and the editor's buttons. */
export function useExperimentActions(eventId: string, onRemoved?: () => unknown) {
  const { t } = useTranslation("experiments");
  const { transition, remove, isMutating, dialog } = useExperimentMutations(eventId, onRemoved);
  const client = useQueryClient();
  const [ending, setEnding] = useState<Experiment>();

  /** After a conflict the screen shows the experiment as it stands, so that another try can succeed. */
  async function catchUp(id: string, failure: unknown) {
    if (!isVersionConflict(failure)) return;
    // The zero makes this a real request even if the cached copy still counts as fresh. If the
    // request fails too, the outcome is undefined and nothing is thrown.
    const current = await client.fetchQuery({ ...experimentQuery(eventId, id), staleTime: 0 }).catch(() => undefined);
    // A dialog that is closed by now stays closed. An open one gets the fresh experiment, with the
    // revision for the next try, or keeps the old one if fetching failed.
    setEnding((shown) => shown && (current ?? shown));
  }
  function end(experiment: Experiment, reason: string) {
    const outcome = transition(experiment, "complete", reason.trim());
    // This handles the failure on a branch of its own; the promise returned below still rejects,
    // so the dialog learns of it too.
    void outcome.catch((failure) => catchUp(experiment.id, failure));
    return outcome;
  }

  function actionsOf(experiment: Experiment) {
    const { status, id } = experiment;
    const offer = (name: string, run: () => Promise<unknown> | void): Action => ({
      label: t(`actions.${name}`),
      disabled: isMutating,
      // Opening the dialog for the reason returns no promise, hence the optional call to catch.
      onClick: () => void run()?.catch((failure) => catchUp(id, failure)),
    });
    const step = NEXT_STEPS[status];
    return {
      next: step && offer(step, () => transition(experiment, step)),
      others: [
        (status === "running" || status === "paused") && offer("complete", () => setEnding(experiment)),
        DELETABLE.includes(status) && { ...offer("delete", () => remove(experiment)), variant: "danger" as const },
      ],
    };
  }

  return {
    actionsOf,
    dialogs: (
      <>
        {dialog}
        {ending && (
          <ReasonDialog
            title={t("complete.title")}
            body={t("complete.message")}
            label={t("complete.reason")}
            required={false}
            confirmLabel={t("actions.complete")}
            onConfirm={(reason) => end(ending, reason)}
            onClose={() => setEnding(undefined)}
          />
        )}
      </>
    ),
  };
}
