import { useTranslation } from "react-i18next";
import { fillMessageVariables, useMessageExample } from "./flow-describe";

interface MessagePreviewProps {
  message: string;
  eventName: string | null;
  eventId: number | null;
  /** Those that set an automatic answer off. A message to many fans has none, and names neither them nor the date. */
  words?: readonly string[];
}

/** A message as one fan would get it. Its words stand in the `socialAssistant` catalogue. */
export function MessagePreview({ message, eventName, eventId, words }: MessagePreviewProps) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "preview" });
  const answer = useMessageExample(eventName, words ?? [], { eventId, message });
  const example = words ? answer : { ...answer, date: undefined, keyword: undefined };
  return (
    <div>
      <p className="tw:text-sm tw:text-ink-soft">{t("messageExample", { name: example.first_name })}</p>
      <p className="tw:wrap-anywhere tw:whitespace-pre-line">{fillMessageVariables(message, example)}</p>
    </div>
  );
}
