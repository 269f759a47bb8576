import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { notifyError, reportApiError } from "@/kernel/store/notices";
import { faqsPath, fetchQuestion, updateQuestion, type FaqQuestion } from "../faq-service";

/**
 * The questions' "Public" switches, which follow the finger at once. The toggles of one question run one after another and
 * only the latest counts. An update carries the texts too, so they are read afresh: no old copy overwrites a colleague's.
 */
export function usePublicToggles(eventId: string) {
  const { t } = useTranslation();
  const [wished, setWished] = useState<Record<string, boolean | undefined>>({});
  const turns = useRef(new Map<string, Promise<void>>());

  async function carryOut(id: string, isPublic: boolean, isLatest: () => boolean) {
    if (!isLatest()) return;
    const fresh = await fetchQuestion(eventId, id).catch(() => undefined);
    if (!isLatest()) return;
    if (fresh) await updateQuestion(id, { title: fresh.title, content: fresh.content, isPublic }).catch(reportApiError);
    else notifyError(t("somethingWentWrong"));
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
