/*
 * Asks for a reason before a person gets a further badge, and lists the earlier prints if any were
 * passed in. `ReasonDialog` holds the form and hands the reason to `onReprint`.
 */
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Part } from "@/kit/layout/Part";
import type { BadgePrintRecord } from "../transport/registration-transport";
import { useRegistrationLabels } from "../useRegistrationLabels";

interface ReprintModalProps {
  isOpen?: boolean;
  personName: string;
  /** The earlier prints, where the server has told them. */
  prints: BadgePrintRecord[];
  /**
   * Must reject when the print fails. The desk's `print` throws again when it was given a reason,
   * so that the failure reaches this dialog.
   */
  onReprint: (reason: string) => Promise<unknown>;
  onClose: () => void;
}

/** Another badge for the same person needs a reason. */
export function ReprintModal({ isOpen, personName, prints, onReprint, onClose }: ReprintModalProps) {
  const { t, dateTimeLabel } = useRegistrationLabels();
  // Writes one earlier print as a line. Without a name it says whether a kiosk or the team printed
  // it, and any kind but "reprint" reads as the first print. The reason follows after a dot, and a
  // print without one has no dot.
  function lineOf({ kind, printNumber, at, byName, channel, reason }: BadgePrintRecord): string {
    const by = byName ?? t(channel === "kiosk" ? "reprint.byKiosk" : "reprint.byTeam");
    const key = kind === "reprint" ? "reprint.itemReprint" : "reprint.itemFirst";
    const line = t(key, { number: printNumber, when: dateTimeLabel(at), by });
    return [line, reason && t("reprint.reason", { reason })].filter(Boolean).join(" · ");
  }
  return (
    <ReasonDialog
      isOpen={isOpen}
      id="registration-reprint-reason"
      title={t("reprint.title", { name: personName })}
      body={
        prints.length > 0 && (
          <Part title={t("reprint.historyTitle")} aria-label={t("reprint.historyTitle")}>
            <ul className="tw:text-sm tw:text-ink-soft">
              {prints.map((each) => (
                <li key={each.printNumber}>{lineOf(each)}</li>
              ))}
            </ul>
          </Part>
        )
      }
      label={t("reprint.reasonLabel")}
      hint={t("reprint.reasonHint")}
      placeholder={t("reprint.reasonPlaceholder")}
      required={t("reprint.reasonMissing")}
      maxLength={500}
      confirmLabel={t("reprint.confirm")}
      onConfirm={onReprint}
      onClose={onClose}
    />
  );
}
