import { useState } from "react";
import { useTranslation } from "react-i18next";
import { notifySuccess } from "@/kernel/store/notices";
import { useTaskSuggestions } from "@/workspace/task-suggestions";
import type { EmTask } from "@/workspace/tasks";

interface FollowUp {
  id: string;
  acceptedTaskId: string | null;
}

/** Makes tasks of what Orin has found in an email or a call. */
export function useFollowUps(kind: "email_thread" | "meeting", source: { id: string }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "followUps" });
  const { all, acceptTaskSuggestion, busyId } = useTaskSuggestions();
  /** Those of which Orin keeps no suggestion any more. */
  const [added, setAdded] = useState<string[]>([]);
  const suggestionOf = ({ id }: FollowUp) =>
    all.rows.find(
      (task) => task.sourceEntityKind === kind && task.sourceEntityId === source.id && task.sourceEntityChildId === id,
    );

  async function make(item: FollowUp, values: Partial<EmTask>): Promise<void> {
    const suggestion = suggestionOf(item);
    if (suggestion) await acceptTaskSuggestion(suggestion);
    else {
      // At once, so that a second press makes no second task.
      setAdded((ids) => [...ids, item.id]);
      await all.add(values).catch((failure: unknown) => {
        setAdded((ids) => ids.filter((id) => id !== item.id));
        throw failure;
      });
    }
    notifySuccess(t("made"));
  }
  return {
    isTask: (item: FollowUp) =>
      !!item.acceptedTaskId || added.includes(item.id) || suggestionOf(item)?.suggestionStatus === "accepted",
    isBusy: (item: FollowUp) => !!busyId && suggestionOf(item)?.id === busyId,
    // The user is told of a failure already.
    makeTask: (item: FollowUp, values: Partial<EmTask>) => void make(item, values).catch(() => {}),
  };
}
