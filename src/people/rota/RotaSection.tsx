/*
 * Shows the rota, the shift offers and the hours as tabs of one section, with the open tab kept in
 * the address. The workspace's event and rights are read once here and passed alike to each tab.
 */
import type { ComponentType } from "react";
import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { useWorkspace } from "@/workspace/useWorkspace";
import { HoursView } from "../hours/HoursView";
import { RotaView } from "./RotaView";
import { ShiftOffersPanel } from "./ShiftOffersPanel";

/**
 * RotaView takes this with `import type`, which leaves nothing at run time, so the two modules
 * don't load each other in a circle.
 */
export interface RotaViewProps {
  eventId: string;
  canManage: boolean;
}

interface View {
  /** In the address, as `view`. */
  value: string;
  /** A text with its catalogue. */
  label: string;
  /**
   * The component itself, not an element, since its props are known only while rendering.
   */
  Content: ComponentType<RotaViewProps>;
}

/** In the order of their tabs. */
const VIEWS: View[] = [
  { value: "rota", label: "eventStaffing:views.rota", Content: RotaView },
  { value: "offers", label: "eventStaffing:views.offers", Content: ShiftOffersPanel },
  { value: "hours", label: "eventStaffing:views.hours", Content: HoursView },
];

export function RotaSection() {
  const { t } = useTranslation();
  const { eventId, canManage, sectionName } = useWorkspace();
  const props = { eventId, canManage };
  return (
    <DashboardSectionShell
      title={sectionName("rota")}
      tabs={VIEWS.map(({ value, label, Content }) => ({ value, label: t(label), content: <Content {...props} /> }))}
      tabsParameter="view"
    />
  );
}
