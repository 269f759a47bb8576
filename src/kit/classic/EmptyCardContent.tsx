/*
 * Lays out an `EmptyState` for use inside a card, with translated texts standing in for a title,
 * message or button text that is null or undefined. An empty string counts as given and is passed
 * on.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { EmptyState } from "../status/EmptyState";
import { SlotIcon, type IconSlot } from "../icons/SlotIcon";

interface EmptyCardContentProps {
  title?: ReactNode;
  message?: ReactNode;
  buttonText?: ReactNode;
  buttonIcon?: IconSlot;
  /**
   * Without a handler no button is drawn, whatever `showButton` says.
   */
  onButtonClick?: () => void;
  showButton?: boolean;
  buttonDisabled?: boolean;
}

/** A card's content while it has no items, with the way to the first one. */
export function EmptyCardContent({
  title,
  message,
  buttonText,
  buttonIcon = "plus",
  onButtonClick,
  showButton = true,
  buttonDisabled = false,
}: EmptyCardContentProps) {
  const { t } = useTranslation();
  return (
    <EmptyState
      titleAs="h3"
      title={title ?? t("noItemsYet")}
      description={message ?? t("noItemsMessage")}
      actions={
        showButton &&
        onButtonClick && (
          <Button
            variant="tertiary"
            disabled={buttonDisabled}
            onClick={onButtonClick}
            startIcon={<SlotIcon icon={buttonIcon} size={16} />}
          >
            {buttonText ?? t("createItem")}
          </Button>
        )
      }
    />
  );
}
