/*
 * Wraps a small icon in a tooltip trigger; being a real button, it can take keyboard focus as well
 * as the pointer. The delay passed for hiding is longer than the one for showing, 400 against 250.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { OverlayTrigger } from "../popups/OverlayTrigger";

interface InfoTooltipProps {
  text?: ReactNode;
  placement?: "top" | "right" | "bottom" | "left";
  id?: string;
  className?: string;
}

/** A small "i" that explains what it stands beside. */
export function InfoTooltip({ text, placement = "right", id, className }: InfoTooltipProps) {
  const { t } = useTranslation();
  // Stays below the hook, which must run on every render even when there is nothing to explain.
  if (!text) return null;
  return (
    <OverlayTrigger id={id} tooltip={text} placement={placement} delayShow={250} delayHide={400} interactive>
      <button
        type="button"
        aria-label={t("moreInfo")}
        className={cn(
          "tw:touch-area tw:-my-1 tw:ml-0.5 tw:inline-flex tw:cursor-help tw:rounded-full tw:p-1 tw:align-middle tw:text-ink-faint tw:hover:text-ink",
          className,
        )}
      >
        <Icon name="info" size={14} />
      </button>
    </OverlayTrigger>
  );
}
