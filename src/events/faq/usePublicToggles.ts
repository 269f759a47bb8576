import { useRef, useState } from "react";
import { refresh } from "@/kernel/cache/refresh";
import { reportApiError } from "@/kernel/store/notices";
import { faqsPath, updateQuestions, type FaqQuestion } from "./faq-service";

/**
 * The questions' "Public" switches, which follow the finger at once. The toggles of one question run one after another and
 * only the latest counts.
 */
export function usePublicToggles(eventId: string) {
  const [wished, setWished] = useState<Record<string, boolean | undefined>>({});
  const turns = useRef(new Map<string, Promise<void>>());

  async function carryOut(id: string, isPublic: boolean, isLatest: () => boolean) {
    if (!isLatest()) return;
    await updateQuestions(eventId, [{ id, isPublic }]).catch(reportApiError);
    await refresh({ path: faqsPath(eventId) });
    if (isLatest()) setWished((all) => ({ ...all, [id]: undefined }));
  }

  return {
    isPublic: ({ id, isPublic }: FaqQuestion) => wished[id] ?? isPublic,
    toggle({ id }: FaqQuestion, isPublic: boolean) {
      setWished((all) => ({ ...all, [id]: isPublic }));
      const before = turns.current.get(id) ?? Promise.resolve();
      const turn: Promise<void> = before.then(() => carryOut(id, isPublic, () => turns.current.get(id) === turn));
      turns.current.set(id, turn);
    },
  };
}
