/*
 * Offers the schedule's view switch, its print and add buttons, and the dialogs they open. A
 * single state value says which dialog is open, and each dialog gets the same callback to clear
 * it. What is offered depends on the event's verticals, on whether there are programme items, and
 * on the right to manage the schedule.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { scheduleWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { programmingItems } from "../programming-items";
import { EventDayFormModal } from "../EventDayFormModal";
import { PerformanceForm } from "./PerformanceForm";
import { PrintScheduleDialog } from "./PrintScheduleDialog";
import { scheduleSections } from "./programme";
import { ScheduleModeSwitch } from "./ScheduleModeSwitch";
import { useScheduleMode } from "./useScheduleMode";

/** The buttons at the page's title. The lists of other programme items bring their own. */
export function ScheduleActions() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { permissions, verticals } = useWorkspace();
  const [mode, setMode] = useScheduleMode();
  // Holds one name at most, so two dialogs can't be open together. Undefined means none.
  const [opened, setOpened] = useState<"day" | "performance" | "print">();
  const close = () => setOpened(undefined);
  // With no rows there is nothing to switch between or print, so both controls stay away.
  const hasSets = useCollection(programmingItems).rows.length > 0;
  const mayEdit = permissions.canManageSchedule;
  // Events without performances get no buttons here. The check follows the hooks, which must run
  // on every render.
  if (!scheduleSections(verticals).hasPerformances) return null;
  return (
    <>
      {hasSets && <ScheduleModeSwitch value={mode} onChange={setMode} />}
      <SecondaryActions
        actions={[
          hasSets && { label: t("print"), startIcon: "printer", onClick: () => setOpened("print") },
          mayEdit && { label: t("actions.addEventDay"), startIcon: "calendar-2", onClick: () => setOpened("day") },
        ]}
      />
      {mayEdit && (
        <Button
          startIcon={<Icon name="plus" />}
          data-walkthrough={scheduleWalkthrough.anchors.add}
          onClick={() => setOpened("performance")}
        >
          {t("actions.addPerformance")}
        </Button>
      )}
      {opened === "performance" && <PerformanceForm onClose={close} />}
      {opened === "day" && <EventDayFormModal onClose={close} />}
      {opened === "print" && <PrintScheduleDialog onClose={close} />}
    </>
  );
}
