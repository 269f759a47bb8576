import { useEffect, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { Icon, type IconName } from "../icons/Icon";
import { readOut } from "./read-out";

const tones: Partial<Record<IconName, string>> = {
  warning: "tw:border-caution-line tw:bg-caution-soft tw:[--callout-icon:var(--tw-color-caution)]",
  "error-circle": "tw:border-danger-line tw:bg-danger-soft tw:[--callout-icon:var(--tw-color-danger)]",
  "error-hexagon": "tw:border-danger-line tw:bg-danger-soft tw:[--callout-icon:var(--tw-color-danger)]",
  "tick-circle": "tw:border-positive-line tw:bg-positive-soft tw:[--callout-icon:var(--tw-color-positive)]",
};
const plainTone = "tw:border-accent-line tw:bg-accent-soft tw:[--callout-icon:var(--tw-color-accent)]";

export interface CalloutProps {
  children?: ReactNode;
  /** Also sets the colours: a warning, an error, a success, else a plain note. */
  iconName?: IconName;
  role?: "note" | "status" | "alert";
  onDismiss?: () => void;
  dismissLabel?: string;
  className?: string;
  "data-walkthrough"?: string;
}

/**
 * Paragraphs stand below each other. A button at the end takes the line of what it belongs to, on the right, or else the
 * next one.
 */
const CONTENT = `tw:flex tw:min-w-0 tw:grow tw:flex-wrap tw:items-baseline tw:justify-between tw:gap-x-4 tw:gap-y-3
  tw:wrap-anywhere tw:*:basis-full tw:[&>:is(a,button,:has(>button),:first-child:nth-last-child(2))]:basis-auto
  tw:[&>:is(a,button)]:-my-1`;

/** A note that comes up while somebody fills in the form around it is read out to them; what the submit brings isn't. */
function useReadOut(isNote: boolean) {
  const box = useRef<HTMLDivElement>(null);
  const [form] = useState(() => document.activeElement?.closest("form"));
  useEffect(() => {
    const isSending = [...(form?.elements ?? [])].some((each) => each.matches("[type=submit][aria-busy]"));
    if (isNote && !isSending && box.current && form?.contains(box.current)) readOut(box.current.innerText);
  }, [form, isNote]);
  return box;
}

/** A note box. */
export function Callout({
  children,
  iconName = "info",
  role = "note",
  onDismiss,
  dismissLabel,
  className,
  ...rest
}: CalloutProps) {
  const { t } = useTranslation();
  const box = useReadOut(role === "note");
  return (
    <div
      ref={box}
      role={role}
      className={cn(
        "tw:flex tw:items-baseline tw:gap-2.5 tw:rounded-control tw:border tw:px-3.5 tw:py-3 tw:text-sm",
        tones[iconName] ?? plainTone,
        className,
      )}
      {...rest}
    >
      {/* The character without a width gives the icon the line of the text. */}
      <span className="tw:flex tw:items-center tw:text-(--callout-icon) tw:before:content-['\200b']">
        <Icon name={iconName} size={18} />
      </span>
      <div className={CONTENT}>{children}</div>
      {onDismiss && (
        <Button
          variant="transparent"
          size="fit-compact"
          aria-label={dismissLabel ?? t("close")}
          className="tw:self-start"
          onClick={onDismiss}
          startIcon={<Icon name="cross" size={14} />}
        />
      )}
    </div>
  );
}
