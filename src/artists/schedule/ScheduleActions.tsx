import { useState } from "react";
import { useTranslation } from "react-i18next";
import { SecondaryActions } from "@/kit/actions/Actions";
import { useWorkspace } from "@/workspace/useWorkspace";
import { AddPerformanceButton } from "./AddButtons";
import { EventDayFormModal } from "./EventDayFormModal";
import { PrintScheduleDialog } from "./PrintScheduleDialog";
import { scheduleSections } from "./programme";
import { ScheduleModeSwitch } from "./ScheduleModeSwitch";
import { useScheduleMode } from "./useScheduleMode";

/** The buttons at the page's title. The lists of other programme items bring their own. */
export function ScheduleActions() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { permissions, verticals } = useWorkspace();
  const [mode, setMode] = useScheduleMode();
  const [opened, setOpened] = useState<"day" | "print">();
  const close = () => setOpened(undefined);
  const mayEdit = permissions.canManageSchedule;
  if (!scheduleSections(verticals).hasPerformances) return null;
  return (
    <>
      <ScheduleModeSwitch value={mode} onChange={setMode} />
      <SecondaryActions
        actions={[
          { label: t("print"), startIcon: "printer", onClick: () => setOpened("print") },
          mayEdit && { label: t("actions.addEventDay"), startIcon: "calendar-2", onClick: () => setOpened("day") },
        ]}
      />
      {mayEdit && <AddPerformanceButton />}
      {opened === "day" && <EventDayFormModal onClose={close} />}
      {opened === "print" && <PrintScheduleDialog onClose={close} />}
    </>
  );
}
