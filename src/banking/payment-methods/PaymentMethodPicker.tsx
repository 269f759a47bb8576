/*
 * Lets the user choose one payment method in a dialog and hands its id to the caller. A click on a
 * card changes only local state; nothing is reported until Apply is pressed. The caller then does
 * the saving, passes progress and failure back through isSaving and error, and closes the dialog
 * itself, since applying doesn't close it.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import type { BrandPaymentMethod } from "./payment-method-service";
import { isPaymentMethodSelectable } from "./method-readings";
import { PaymentMethodCard } from "./PaymentMethodCard";

interface PaymentMethodPickerProps {
  methods: BrandPaymentMethod[];
  /**
   * Left out when nothing is chosen yet: it becomes an empty string, and a selectable card can
   * then be applied.
   */
  currentMethodId?: string;
  isSaving?: boolean;
  /** Why the last choice wasn't applied. */
  error?: string;
  applyLabel?: string;
  emptyText?: string;
  /**
   * Takes the place of the callout, so emptyText has no effect beside it.
   */
  emptyContent?: ReactNode;
  onClose: () => void;
  onApply: (methodId: string) => void;
}

/** Drawn only while it is open, so that it starts from the current method each time. */
export function PaymentMethodPicker(props: PaymentMethodPickerProps) {
  const {
    methods,
    currentMethodId = "",
    isSaving,
    error,
    applyLabel,
    emptyText,
    emptyContent,
    onClose,
    onApply,
  } = props;
  const { t } = useTranslation();
  // The choice remembers which current method it was made over, and counts only as long as that
  // one is current. With "a" current, a click on "b" stores id "b" over "a" and selects "b". If
  // the current method then becomes "c", the choice no longer matches and "c" is selected, without
  // an effect to reset anything.
  const [choice, setChoice] = useState<{ id: string; over: string }>();
  const selectedId = choice?.over === currentMethodId ? choice.id : currentMethodId;
  // Looks the choice up in the present list, so a method that has since gone or become
  // unselectable can't be applied.
  const canApply =
    selectedId !== currentMethodId && methods.some((one) => one.id === selectedId && isPaymentMethodSelectable(one));
  // Methods that can't be selected stay visible but dimmed, and get no click handler, which makes
  // their card a plain box.
  return (
    <BaseModal
      isOpen
      title={t("paymentMethodPicker.title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" disabled={isSaving} onClick={onClose}>
            {t("cancel")}
          </Button>
          {methods.length > 0 && (
            <Button disabled={!canApply} isLoading={isSaving} data-confirms onClick={() => onApply(selectedId)}>
              {applyLabel ?? t("paymentMethodPicker.apply")}
            </Button>
          )}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <p className="tw:text-ink-soft">{t("paymentMethodPicker.description")}</p>
        {error && (
          <Callout role="alert" iconName="error-circle">
            {error}
          </Callout>
        )}
        {methods.map((method) => (
          <PaymentMethodCard
            key={method.id}
            method={method}
            showConnectedBy={false}
            isSelected={method.id === selectedId}
            {...(isPaymentMethodSelectable(method)
              ? { onClick: () => setChoice({ id: method.id, over: currentMethodId }) }
              : { className: "tw:opacity-60" })}
          />
        ))}
        {!methods.length && (emptyContent ?? <Callout>{emptyText ?? t("paymentMethodPicker.empty")}</Callout>)}
      </div>
    </BaseModal>
  );
}
