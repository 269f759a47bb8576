/*
 * Lets the user choose what a list of ticket buyers contains and how it is laid out, then export
 * it. Two exports live side by side: one for the options on show, and one that a link named by its
 * task id. Each has its own banner, and the button in the footer belongs to the first.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { ExportBanner, ExportButton } from "@/kernel/downloads/ExportBanner";
import { useQueuedExport } from "@/kernel/downloads/useQueuedExport";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { startEventListExport, useEventListExport, type EventListTarget } from "../useEventListExport";

interface BuyersExportModalProps {
  eventId: string;
  /** An export that a link names, such as the one in the email that says it is ready. */
  linkedTaskId?: string;
  onClose: () => void;
}

export function BuyersExportModal({ eventId, linkedTaskId, onClose }: BuyersExportModalProps) {
  const { t } = useTranslation("orders");
  const [layout, setLayout] = useState("rows");
  const [includeAddOns, setIncludeAddOns] = useState(false);
  // Both exports read this, so a change of layout or add-ons reaches them on the next render.
  const target: EventListTarget = { list: "tickets", layout, includeAddOns };
  const file = useEventListExport(eventId, target);
  // The key leaves out the options, so changing them does not lose sight of the linked export.
  const linked = useQueuedExport({
    key: ["event-list-export", eventId, "linked"],
    // Only a task id comes with the link, so starting this one anew uses the options now on show.
    start: (locale) => startEventListExport(eventId, target, locale),
  });
  // As an effect event it sees the latest `linked` without being a dependency, so the effect runs
  // when the link changes and not on every render.
  const follow = useEffectEvent(() => linked.follow(linkedTaskId ?? null, null));
  useEffect(() => follow(), [linkedTaskId]);
  // Once either file is ready, the export button steps back to the tertiary look.
  const hasFile = [file, linked].some(({ task }) => task?.status === "completed");

  return (
    <BaseModal
      isOpen
      title={t("buyersExport.title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("common:close")}
          </Button>
          <ExportButton of={file} variant={hasFile ? "tertiary" : "primary"} />
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <ExportBanner of={linked} />
        <p className="tw:text-ink-soft">{t("buyersExport.body")}</p>
        <SegmentedSwitch
          isFullWidth
          ariaLabel={t("buyersExport.content")}
          options={["tickets", "ticketsAndAddOns"].map((value) => ({ value, label: t(`buyersExport.${value}`) }))}
          value={includeAddOns ? "ticketsAndAddOns" : "tickets"}
          onChange={(value) => setIncludeAddOns(value !== "tickets")}
        />
        <div className="tw:font-medium">{t("buyersExport.format")}</div>
        <TwRadioGroupField
          aria-label={t("buyersExport.format")}
          groups={["rows", "columns"].map((value) => ({
            value,
            label: t(`buyersExport.${value}`),
            description: t(`buyersExport.${value}Help`),
          }))}
          value={layout}
          onChange={setLayout}
        />
        <ExportBanner of={file} />
      </div>
    </BaseModal>
  );
}
