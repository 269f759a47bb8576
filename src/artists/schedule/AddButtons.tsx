/*
 * Two buttons that each open a form of their own and keep whether it is open to themselves. A form
 * is mounted only while it is open, so closing it throws away what was typed and the next opening
 * starts afresh.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { scheduleWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { EventDayFormModal } from "./EventDayFormModal";
import { PerformanceForm } from "./PerformanceForm";

/**
 * The walkthrough finds this button by its `data-walkthrough` anchor, so the attribute has to stay
 * on whatever opens the form.
 */
export function AddPerformanceButton() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule.actions" });
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button
        startIcon={<Icon name="plus" />}
        data-walkthrough={scheduleWalkthrough.anchors.add}
        onClick={() => setOpen(true)}
      >
        {t("addPerformance")}
      </Button>
      {isOpen && <PerformanceForm onClose={() => setOpen(false)} />}
    </>
  );
}

export function AddEventDayButton() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule.actions" });
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button variant="tertiary" startIcon={<Icon name="calendar-2" />} onClick={() => setOpen(true)}>
        {t("addEventDay")}
      </Button>
      {isOpen && <EventDayFormModal onClose={() => setOpen(false)} />}
    </>
  );
}
