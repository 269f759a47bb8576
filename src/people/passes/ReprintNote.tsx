import { isSameOnceSaved } from "@/kernel/form/form-values";
import { Callout } from "@/kit/status/Callout";
import { usePassesLabels } from "../usePassesLabels";

interface ReprintNoteProps {
  /** What is printed, as it is saved and as it would be. */
  saved: unknown[];
  now: unknown[];
}

const filled = (printed: unknown[]) => printed.map((each) => each || "");

/** Stewards without a scanner go by the badge. */
export function ReprintNote({ saved, now }: ReprintNoteProps) {
  const { t } = usePassesLabels();
  return !isSameOnceSaved(filled(saved), filled(now)) && <Callout role="status">{t("badges.printAgain")}</Callout>;
}
