/*
 * Puts the rosters of drivers and vehicles in one modal that doesn't simply close over unsaved
 * input. Both rosters report to the same `onUnsaved`, and the button as well as the modal itself
 * leave through the guarded `close`. A click beside the modal does nothing.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { useGuardedClose } from "@/workspace/useGuardedClose";
import { DriverRoster } from "./DriverRoster";
import type { GroundDay } from "./ground-day";
import type { GroundTransport } from "./useGroundTransport";
import { VehicleRoster } from "./VehicleRoster";

interface DriversAndVehiclesDialogProps {
  planner: GroundDay["planner"];
  transport: GroundTransport;
  onClose: () => void;
}

export function DriversAndVehiclesDialog({ planner, transport, onClose }: DriversAndVehiclesDialogProps) {
  const { t } = useTranslation("eventManagement");
  // Calling the `onClose` prop directly would pass by the guard. `question` has to be drawn with
  // the modal, or there would be nothing to answer when the guard asks.
  const { close, onUnsaved, question } = useGuardedClose(onClose);
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("groundTransport.planner.rosterTitle")}
      shouldCloseOnOverlayClick={false}
      onClose={close}
      additionalContent={question}
      actions={<Button onClick={close}>{t("logistics.done")}</Button>}
    >
      <div className="tw:flex tw:flex-col tw:gap-8">
        <DriverRoster {...planner} transport={transport} onUnsaved={onUnsaved} />
        <VehicleRoster vehicles={planner.vehicles} transport={transport} onUnsaved={onUnsaved} />
      </div>
    </BaseModal>
  );
}
