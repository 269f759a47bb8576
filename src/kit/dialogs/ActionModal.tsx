/*
 * Turns a list of actions into the footer buttons of a BaseModal and hands the value of the
 * pressed one to onAction. It keeps no open state and doesn't call onClose on a press, so the
 * parent has to change isOpen after an action, cancel included. Closing the dialog by its own
 * means goes to onClose instead.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal, type BaseModalProps } from "./BaseModal";
import { Button, type ButtonVariant } from "../actions/Button";
import { SlotIcon, type IconSlot } from "../icons/SlotIcon";

export interface ModalAction {
  /**
   * Also the React key, so it must be unique in the list. It decides on data-confirms too: "keep"
   * goes without, "delete" gets it.
   */
  value: string;
  label: ReactNode;
  icon?: IconSlot;
  loading?: boolean;
  disabled?: boolean;
  variant?: ButtonVariant;
}

interface ActionModalProps {
  isOpen?: boolean;
  header?: ReactNode;
  content?: ReactNode;
  /** The footer's buttons, in order; delete and cancel when none are named. */
  actions?: readonly ModalAction[];
  onAction?: (value: string) => void;
  onClose?: () => void;
  size?: BaseModalProps["size"];
  headerRight?: ReactNode;
  bodyId?: string;
  className?: string;
}

/** Every other action counts as a confirmation, which the assistant may not press without the user's approval. */
const WAYS_OUT = new Set(["cancel", "close", "back", "keep"]);

/** A dialog that answers with the value of the pressed action. */
export function ActionModal({
  isOpen = false,
  header,
  content,
  actions,
  onAction,
  onClose,
  size = "sm",
  headerRight,
  bodyId,
  className,
}: ActionModalProps) {
  const { t } = useTranslation();
  // An empty list isn't replaced by this pair: it stays empty, and the dialog then gets no footer.
  const offered: readonly ModalAction[] = actions ?? [
    { value: "delete", label: t("delete"), icon: "trash", variant: "secondary" },
    { value: "cancel", label: t("cancel"), icon: "cross" },
  ];
  // data-confirms is undefined rather than false, since React writes false on a data attribute as
  // the text "false", which BaseModal's [data-confirms] selector would still match.
  const buttons = offered.map(({ value, label, icon, loading, disabled, variant = "tertiary" }) => (
    <Button
      key={value}
      variant={variant}
      isLoading={loading}
      disabled={disabled}
      startIcon={icon && <SlotIcon icon={icon} size={16} />}
      data-confirms={WAYS_OUT.has(value) ? undefined : true}
      onClick={() => onAction?.(value)}
    >
      {label}
    </Button>
  ));
  // Only plain text counts as a question to be read out with the title; richer content is passed
  // through unwrapped and isn't tied to the dialog as its description.
  return (
    <BaseModal
      isOpen={isOpen}
      onClose={() => onClose?.()}
      title={header ?? t("areYouSure")}
      size={size}
      destroyOnClose
      isQuestion={typeof content === "string"}
      headerActions={headerRight}
      containerId={bodyId}
      containerClassName={className}
      actions={buttons.length > 0 ? buttons : undefined}
    >
      {typeof content === "string" ? <p className="tw:whitespace-pre-line tw:text-ink-soft">{content}</p> : content}
    </BaseModal>
  );
}
