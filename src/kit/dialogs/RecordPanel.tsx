import type { ReactNode } from "react";
import { useWindowWidth } from "../browser/useWindowWidth";
import { BaseModal } from "./BaseModal";
import { PanelNavigator, type PanelSteps } from "./PanelNavigator";

export interface RecordPanelProps {
  title: ReactNode;
  onClose: () => void;
  /** Where the record is one of a list. */
  steps?: PanelSteps;
  /** The footer's buttons. */
  actions?: ReactNode;
  children?: ReactNode;
}

/** One record over its list, such as an order or a customer. It keeps its size while the user steps through them. */
export function RecordPanel({ steps, title, ...modal }: RecordPanelProps) {
  const isPhone = useWindowWidth((width) => width < 768);
  return (
    <BaseModal
      {...modal}
      isOpen
      // Whoever steps on hears which record this is.
      title={<span aria-live="polite">{title}</span>}
      size={isPhone ? "full" : "xl"}
      containerClassName={isPhone ? undefined : `tw:h-[820px] tw:min-h-0 tw:max-w-[1000px] ${steps ? "tw:mb-14" : ""}`}
      headerActions={steps && <PanelNavigator {...steps} />}
    />
  );
}
