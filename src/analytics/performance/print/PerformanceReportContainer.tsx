/*
 * Shows a button that opens a dialog of checkboxes and, from there, makes the event's PDF. One
 * step value drives the dialog: closed, choosing, printing or failed. Printing loads the drawing
 * code on demand and hands it the options, the writer of texts and an abort signal. Closing the
 * dialog aborts a run in progress, and a finished run closes the dialog itself.
 */
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Callout } from "@/kit/status/Callout";
import { activeCurrencyOf } from "../cards/card";
import { REPORT_OPTIONS, type ReportOptions } from "./report";

/**
 * The cast holds because the names come from REPORT_OPTIONS, the same list that ReportOptions is
 * made from.
 */
const allOptions = (isOn: boolean) => Object.fromEntries(REPORT_OPTIONS.map((name) => [name, isOn])) as ReportOptions;

/** The button that prints the event's report, in the chosen currency, with its dialog of what to include. */
export function PerformanceReportContainer({ event, hideGross }: { event: Event; hideGross: boolean }) {
  const { t } = useTranslation("analytics");
  const format = useFormat();
  const [step, setStep] = useState<"closed" | "choosing" | "printing" | "failed">("closed");
  const [options, setOptions] = useState(allOptions(true));
  // A ref, since a new controller needs no render and close must reach the latest one.
  const printing = useRef<AbortController>(null);

  // Also works before the first print, when there is no controller yet, and after a successful
  // one, when the abort finds nothing left to stop.
  function close() {
    printing.current?.abort();
    setStep("closed");
  }

  async function print() {
    // This run keeps its own signal, even if a later print puts another controller in the ref.
    const { signal } = (printing.current = new AbortController());
    setStep("printing");
    const label = (key: string, values = {}) => t(`performanceReport.pdf.${key}`, values);
    try {
      // Within the try, so that a failed load of this code shows the message too.
      const { printReport } = await import("./print-report");
      await printReport(event, options, { label, format, currency: activeCurrencyOf(event), hideGross }, signal);
      close();
    } catch {
      // A cancelled run rejects as well; setting the step then would open the closed dialog again.
      if (!signal.aborted) setStep("failed");
    }
  }

  return (
    <>
      <Button startIcon={<Icon name="printer" />} onClick={() => setStep("choosing")}>
        {t("performanceReport.print")}
      </Button>
      <BaseModal
        isOpen={step !== "closed"}
        title={t("performanceReport.print")}
        onClose={close}
        actions={
          <>
            <Button variant="tertiary" onClick={close}>
              {t("common:cancel")}
            </Button>
            <Button isLoading={step === "printing"} onClick={print}>
              {t("performanceReport.download")}
            </Button>
          </>
        }
      >
        <div className="tw:flex tw:flex-col tw:gap-4">
          {step === "failed" && (
            <Callout role="alert" iconName="error-circle">
              {t("performanceReport.failed")}
            </Callout>
          )}
          <p className="tw:text-ink-soft">{t("performanceReport.choose")}</p>
          <TwCheckbox
            id="chkAll"
            label={t("performanceReport.options.chkAll")}
            checked={Object.values(options).every(Boolean)}
            onChange={({ target }) => setOptions(allOptions(target.checked))}
          />
          <div className="tw:grid tw:gap-3 tw:border-t tw:border-line tw:pt-4 tw:sm:grid-cols-2">
            {REPORT_OPTIONS.map((name) => (
              <TwCheckbox
                key={name}
                id={name}
                label={t(`performanceReport.options.${name}`)}
                checked={options[name]}
                onChange={({ target }) => setOptions({ ...options, [name]: target.checked })}
              />
            ))}
          </div>
        </div>
      </BaseModal>
    </>
  );
}
