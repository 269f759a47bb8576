/*
 * Gives whoever may manage the rota its buttons and the dialogs behind them. One `opened` value
 * says which dialog is up, so opening one replaces another; sending regularly brings its own
 * button and dialog. Adding and importing shifts hand back a day, which goes into the filters of
 * `useRotaDay`, where the rota's list reads it.
 */
import { useState } from "react";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import type { RotaViewProps } from "./RotaSection";
import { useSendRegularly } from "../useSendRegularly";
import { useStaffingLabels } from "./useStaffingLabels";
import { ForecastDialog } from "./ForecastDialog";
import { SendShiftsDialog } from "./SendShiftsDialog";
import { ShiftForm } from "./ShiftForm";
import { ShiftImportDialog } from "./ShiftImportDialog";
import { useRotaDay } from "./useRotaDay";

/** The rota's buttons, at the page's title. */
export function RotaActions({ eventId, canManage }: RotaViewProps) {
  const { t } = useStaffingLabels();
  const { day, setFilters } = useRotaDay();
  // Undefined while none is up. The shift, import and forecast dialogs are mounted just while
  // open, so their state starts afresh each time; the sending one stays mounted and goes by
  // `isOpen`.
  const [opened, setOpened] = useState<"shift" | "import" | "forecast" | "send">();
  const close = () => setOpened(undefined);
  const regularly = useSendRegularly(eventId, "rota");
  const showDay = (shown: string) => setFilters({ day: shown });
  // Has to come after the hooks: React needs the same ones in the same order on each render, also
  // when `canManage` changes.
  if (!canManage) return null;
  return (
    <>
      <SecondaryActions
        actions={[
          { label: t("rota.sendShifts.open"), startIcon: "send", onClick: () => setOpened("send") },
          {
            label: t("eventSmallItems:import.button"),
            startIcon: "excel",
            walkthroughId: "em-rota-import",
            onClick: () => setOpened("import"),
          },
          { label: t("forecast.open"), startIcon: "sparkle", onClick: () => setOpened("forecast") },
          regularly.action,
        ]}
      />
      <Button startIcon={<Icon name="plus" />} onClick={() => setOpened("shift")}>
        {t("rota.add")}
      </Button>
      {regularly.dialog}
      {opened === "shift" && <ShiftForm day={day} onSaved={showDay} onClose={close} />}
      {opened === "import" && <ShiftImportDialog eventId={eventId} onClose={close} onAdded={showDay} />}
      {opened === "forecast" && <ForecastDialog eventId={eventId} day={day} onClose={close} />}
      <SendShiftsDialog isOpen={opened === "send"} eventId={eventId} day={day} onClose={close} />
    </>
  );
}
