/*
 * Holds the composer's unsent message: its text, its attachments and one error line. The text is
 * also handed to the session's draft keeping, which gets a setter to put it back; the attachments
 * are not handed over. New files pass a count check, are read one after another, and join the list
 * together.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useKeptDraft } from "@/kernel/session/useKeptDraft";
import { labelled } from "@/kit/values/labelled";
import { readAgentAttachment } from "../../conversation/attachments";
import type { AgentAttachment } from "../../protocol/run-records";

const MAX_ATTACHMENTS = 4;
const NOTHING = { text: "" };

export type Draft = ReturnType<typeof useDraft>;

/** The message that is being written, with its files and its one error line. */
export function useDraft() {
  const { t } = useTranslation("agent", { keyPrefix: "composer.errors" });
  const [text, setText] = useState("");
  const [attachments, setAttachments] = useState<AgentAttachment[]>([]);
  const [error, setError] = useState<string | null>(null);

  // Memoised, so the object changes only when the text does.
  const values = useMemo(() => ({ text }), [text]);
  const setValues = (kept: typeof NOTHING) => setText(kept.text);
  useKeptDraft("assistant-message", { values, initialValues: NOTHING, dirty: !!text.trim(), setValues });

  /** A batch that doesn't fit is refused whole; a file that won't do ends the batch. */
  async function addFiles(files: File[]): Promise<void> {
    setError(null);
    // With 3 files held, 1 is free, and a batch of 2 gets the message that names the free places.
    // With 4 held, 0 are free and the other message is used.
    const free = MAX_ATTACHMENTS - attachments.length;
    if (files.length > free)
      return setError(
        free
          ? t("attachLimitPartial", { count: free, max: MAX_ATTACHMENTS })
          : t("attachLimitReached", { count: MAX_ATTACHMENTS }),
      );
    const read: AgentAttachment[] = [];
    for (const file of files) {
      const outcome = await readAgentAttachment(file);
      if ("error" in outcome) {
        setError(labelled(file.name, outcome.error));
        break;
      }
      read.push(outcome.attachment);
    }
    // Files read before a failing one are still added. The list may have changed during the
    // reading, so the current one is extended and cut to the limit again.
    setAttachments((held) => [...held, ...read].slice(0, MAX_ATTACHMENTS));
  }

  const removeAttachment = (index: number) => setAttachments((held) => held.toSpliced(index, 1));

  return { text, setText, attachments, setAttachments, error, setError, addFiles, removeAttachment };
}
