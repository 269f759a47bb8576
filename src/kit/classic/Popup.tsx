/*
 * Shows a small `BaseModal` with a softly coloured description as its body; `footer` fills the
 * modal's `actions`, and the remaining props pass through unchanged.
 */
import type { ReactNode } from "react";
import { BaseModal } from "../dialogs/BaseModal";

export interface PopupProps {
  isOpen: boolean;
  onClose: () => void;
  title: ReactNode;
  description?: ReactNode;
  footer?: ReactNode;
}

export function Popup({ description, footer, ...dialog }: PopupProps) {
  return (
    <BaseModal size="sm" destroyOnClose actions={footer} {...dialog}>
      <div className="tw:text-ink-soft">{description}</div>
    </BaseModal>
  );
}
