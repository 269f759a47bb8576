/*
 * Copies a sponsor's unfulfilled deliverables onto the task board once the user agrees, then tells
 * how many were added and how many were there before. `create` checks the id and the board first,
 * asks next, and only then compares titles and adds what is new. The returned `dialog` carries the
 * question, so the caller has to render it.
 */
import { useTranslation } from "react-i18next";
import { notifyError, notifySuccess } from "@/kernel/store/notices";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { sentences } from "@/kit/values/sentences";
import { subjectFromServer, subjectToKey } from "@/workspace/subject";
import { tasks } from "@/workspace/tasks";
import { useCollection } from "@/workspace/useCollection";
import type { SponsorRecord } from "../sponsors";

/** Puts what a sponsor was promised on the team's task board, each deliverable once. */
export function useDeliverableTasks() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "sponsors.deliverableTasks" });
  const { confirm, dialog } = useConfirm();
  const board = useCollection(tasks);

  async function create({ id, activationDeliverables }: SponsorRecord): Promise<void> {
    // Only an id made wholly of digits gets further; an empty one is turned away before any
    // question is asked.
    if (!/^\d+$/.test(id)) return notifyError(t("unavailable"));
    // Without the board, nobody can say what is on it.
    if (!board.data) return notifyError(t("error"));
    const question = { title: t("confirmTitle"), message: t("confirmBody"), confirmLabel: t("confirmCta") };
    if (!(await confirm(question))) return;

    const subject = subjectFromServer("sponsor", id);
    const ofSponsor = board.rows.filter((task) => subjectToKey(task.subject) === subjectToKey(subject));
    const open = activationDeliverables.filter(({ status }) => status !== "fulfilled");
    // Matching is by exact title: with open labels A, B and C and a sponsor's task titled B, A and
    // C are fresh.
    const fresh = open.filter(({ label }) => !ofSponsor.some(({ title }) => title === label));
    // `allSettled` lets the other adds finish when one is refused, so the count below is of tasks
    // that were really added.
    const outcomes = await Promise.allSettled(
      fresh.map(({ label, notes }) => board.add({ title: label, description: notes || null, subject })),
    );
    const added = outcomes.filter(({ status }) => status === "fulfilled").length;
    // Of those that were refused, the user has heard by now.
    if (added < fresh.length && !added) return;
    const known = open.length - fresh.length;
    if (!added) return notifySuccess(t("nothingNew"));
    notifySuccess(sentences(t("added", { count: added }), known > 0 && t("alreadyExisted", { count: known })));
  }

  return { create: (sponsor: SponsorRecord) => void create(sponsor), dialog };
}
