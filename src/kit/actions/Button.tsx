import { use, type ComponentPropsWithoutRef, type ElementType, type MouseEvent, type ReactNode, type Ref } from "react";
import { cva } from "class-variance-authority";
import { cn } from "../cn";
import { RowNameId } from "./row-name";

const button = cva(
  "tw:touch-area tw:inline-grid tw:grid-cols-[auto_1fr_auto] tw:items-center tw:justify-items-center tw:border tw:font-medium tw:whitespace-nowrap tw:no-underline tw:transition-colors tw:select-none",
  {
    variants: {
      variant: {
        primary:
          "tw:border-transparent tw:bg-accent tw:text-on-accent tw:hover:bg-accent-strong tw:active:bg-accent-strong",
        secondary:
          "tw:border-danger-line tw:bg-surface tw:text-danger tw:hover:bg-danger-soft tw:active:bg-danger-soft",
        tertiary: "tw:border-line-strong tw:bg-surface tw:text-ink tw:hover:bg-hover tw:active:bg-sunken",
        ghost: "tw:border-transparent tw:bg-transparent tw:text-ink tw:hover:bg-sunken",
        transparent: "tw:border-transparent tw:bg-transparent tw:text-ink-soft tw:hover:text-ink",
      },
      size: {
        default: "tw:h-9 tw:rounded-control tw:px-4 tw:text-base tw:pointer-coarse:min-h-11",
        md: "tw:h-9 tw:rounded-control tw:px-3.5 tw:text-base",
        lg: "tw:h-11 tw:rounded-control tw:px-5 tw:text-lg",
        sm: "tw:h-8 tw:rounded-control tw:px-3 tw:text-sm",
        xs: "tw:h-7 tw:rounded-control tw:px-2.5 tw:text-xs",
        xxs: "tw:h-6 tw:rounded-tag tw:px-2 tw:text-xs",
        icon: "tw:size-9 tw:rounded-control tw:px-0",
        "icon-compact": "tw:size-7 tw:rounded-control tw:px-0",
        fit: "tw:h-auto tw:rounded-control tw:p-2 tw:text-base",
        "fit-compact": "tw:h-auto tw:rounded-tag tw:p-0.5 tw:text-sm",
      },
      fullWidth: { true: "tw:w-full" },
      fitContent: { true: "tw:w-fit" },
      hug: { true: "tw:h-auto tw:p-0 tw:pointer-coarse:min-h-0" },
      disabled: { true: "tw:pointer-events-none tw:opacity-50" },
    },
    defaultVariants: { size: "default" },
  },
);

export type ButtonVariant = "primary" | "secondary" | "tertiary" | "outline" | "ghost" | "transparent";
export type ButtonSize =
  | "default"
  | "lg"
  | "md"
  | "sm"
  | "xs"
  | "xxs"
  | "icon"
  | "icon-compact"
  | "fit"
  | "fit-compact";

interface OwnProps {
  variant?: ButtonVariant;
  size?: ButtonSize;
  fullWidth?: boolean;
  /** Stays as wide as its label inside a column that stretches its parts. */
  fitContent?: boolean;
  hug?: boolean;
  /** A long label takes several lines where it has to. */
  wraps?: boolean;
  startIcon?: ReactNode;
  endIcon?: ReactNode;
  isLoading?: boolean;
  disabled?: boolean;
  className?: string;
  children?: ReactNode;
  ref?: Ref<HTMLElement>;
}

export type ButtonProps<As extends ElementType = "button"> = OwnProps & { as?: As } & Omit<
    ComponentPropsWithoutRef<As>,
    keyof OwnProps | "as"
  >;

/**
 * Leaving a field may show its error, which would move the button away between press and release and lose the click.
 * So the field is left at the release: still before the click, which finds whatever leaving it has applied.
 */
function leaveFieldAtRelease(press: MouseEvent<HTMLElement>): void {
  const { button, currentTarget, nativeEvent } = press;
  if (button || !document.activeElement?.closest("input, textarea, select, [contenteditable], [role=combobox], form"))
    return;
  // Only the native event, so that `press` still tells whether a handler wants the focus to stay for good.
  nativeEvent.preventDefault();
  const leave = () => press.isDefaultPrevented() || currentTarget.focus({ preventScroll: true, focusVisible: false });
  window.addEventListener("mouseup", leave, { once: true, capture: true });
}

export function Button<As extends ElementType = "button">({
  as,
  variant = "primary",
  size,
  fullWidth,
  fitContent,
  hug,
  wraps,
  startIcon,
  endIcon,
  isLoading = false,
  disabled = false,
  className,
  children,
  ...rest
}: ButtonProps<As>) {
  const Element: ElementType = as ?? "button";
  const off = disabled || isLoading;
  const passed: Record<string, unknown> = { ...rest };
  const rowNameId = use(RowNameId);
  // "Approve" alone doesn't tell a screen reader's user whose it is.
  if (!passed["aria-label"] && !passed["aria-labelledby"]) passed["aria-describedby"] ??= rowNameId;
  if (Element === "button") {
    passed.type ??= "button";
    passed.disabled = off;
  } else if (off) {
    passed["aria-disabled"] = "true";
    delete passed.to;
    passed.onClick = (event: MouseEvent) => event.preventDefault();
    // The router's link needs a destination; without one the button is a plain, unfocusable anchor.
    if ("to" in rest) return renderAs("a");
  }
  return renderAs(Element);

  function renderAs(Tag: ElementType) {
    // Not `invisible`, which would take the name from a button that is busy.
    const hidden = isLoading && "tw:opacity-0";
    return (
      <Tag
        {...passed}
        onMouseDown={(press: MouseEvent<HTMLElement>) => {
          rest.onMouseDown?.(press);
          leaveFieldAtRelease(press);
        }}
        aria-busy={isLoading || undefined}
        data-main-action={variant === "primary" || undefined}
        className={cn(
          button({
            variant: variant === "outline" ? "tertiary" : variant,
            size,
            fullWidth,
            fitContent,
            hug,
            disabled: off,
          }),
          children == null && "tw:grid-cols-[repeat(3,auto)] tw:justify-center",
          wraps && "tw:h-auto tw:min-h-8 tw:max-w-full tw:py-1 tw:whitespace-normal",
          className,
        )}
      >
        {/* An empty slot would give the line that the button stands in its baseline. */}
        {startIcon && <span className={cn("tw:inline-flex", children != null && "tw:mr-2", hidden)}>{startIcon}</span>}
        <span className={cn("tw:col-start-2 tw:min-w-0", !wraps && "tw:truncate", hidden)}>{children}</span>
        {endIcon && <span className={cn("tw:inline-flex", children != null && "tw:ml-2", hidden)}>{endIcon}</span>}
        {isLoading && (
          <span className="tw:absolute tw:inset-0 tw:grid tw:place-items-center">
            <span
              className={cn(
                "tw:animate-spin tw:rounded-full tw:border-2 tw:border-current tw:border-r-transparent",
                size === "icon" ? "tw:size-3" : "tw:size-4",
              )}
            />
          </span>
        )}
      </Tag>
    );
  }
}
