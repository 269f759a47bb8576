import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import type { DropResult } from "@/kit/drag/DragArea";
import { faqsPath, sortFaqs, type FaqOrder, type FaqSection } from "./faq-service";
import { afterDrop, arranged, orderOf, receiverOf } from "./faq-order";

const NO_MOVES = { snapshots: [] as FaqOrder[], position: 0 };

/** The sections as the user has dragged them, with undo and redo. `onEntered` hears of a section that a question moved into. */
export function useFaqOrder(eventId: string, saved: FaqSection[], onEntered: (sectionId: string) => void) {
  const { t } = useTranslation("events");
  const [history, setHistory] = useState(NO_MOVES);
  const { snapshots, position } = history;
  const sections = position > 0 ? arranged(saved, snapshots[position]!) : saved;
  const shown = orderOf(sections);
  const send = useWrite({
    write: (order: FaqOrder) => sortFaqs(eventId, order),
    refreshes: { path: faqsPath(eventId) },
    success: t("eventTickets.sortOrderSaved"),
  });
  const discard = () => setHistory(NO_MOVES);

  function show(all: FaqOrder[], next: number) {
    const order = all[next];
    if (!order || send.isPending) return;
    setHistory({ snapshots: all, position: next });
    const entered = receiverOf(shown, order);
    if (entered) onEntered(entered);
  }

  return {
    sections,
    history,
    isChanged: position > 0,
    isSaving: send.isPending,
    discard,
    drop(result: DropResult) {
      const next = afterDrop(shown, result);
      if (next) show([...snapshots.slice(0, position), shown, next], position + 1);
    },
    goTo: (next: number) => show(snapshots, next),
    // After a failure, which the write tells, the moves stay for another try.
    save: () => send(shown).then(discard, () => {}),
  };
}
