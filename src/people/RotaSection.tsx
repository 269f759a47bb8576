/*
 * Puts the rota, the shift offers and the hours in the tabs of one section. The tabs, the choice
 * read from the address and the buttons at the title are all taken from `VIEWS`, so a further view
 * needs just an entry there.
 */
import type { ComponentType } from "react";
import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { useWorkspace } from "@/workspace/useWorkspace";
import { HoursView } from "./hours/HoursView";
import { RotaActions } from "./rota/RotaActions";
import { RotaView } from "./rota/RotaView";
import { ShiftOffersPanel } from "./rota/ShiftOffersPanel";

export interface RotaViewProps {
  eventId: string;
  canManage: boolean;
}

interface View {
  /** In the address, as `view`. */
  value: string;
  /** A text with its catalogue. */
  label: string;
  Content: ComponentType<RotaViewProps>;
  /** The buttons at the page's title. */
  Actions?: ComponentType<RotaViewProps>;
}

/** In the order of their tabs. */
const VIEWS: View[] = [
  { value: "rota", label: "eventStaffing:views.rota", Content: RotaView, Actions: RotaActions },
  { value: "offers", label: "eventStaffing:views.offers", Content: ShiftOffersPanel },
  { value: "hours", label: "eventStaffing:views.hours", Content: HoursView },
];

export function RotaSection() {
  const { t } = useTranslation();
  const { eventId, canManage, sectionName } = useWorkspace();
  // Has to read the same parameter that the shell gets as `tabsParameter`, or the buttons could
  // belong to another tab than the open one.
  const [selected] = useAddressTab(VIEWS, undefined, "view");
  // Relies on `selected` being the value of one of the views; with any other this line throws. A
  // view without `Actions` leaves the title without buttons.
  const { Actions } = VIEWS.find(({ value }) => value === selected)!;
  const props = { eventId, canManage };
  return (
    <DashboardSectionShell
      title={sectionName("rota")}
      actions={Actions && <Actions {...props} />}
      tabs={VIEWS.map(({ value, label, Content }) => ({ value, label: t(label), content: <Content {...props} /> }))}
      tabsParameter="view"
    />
  );
}
