import type { ReactNode } from "react";
import { Link } from "react-router";
import { Badge, type BadgeVariant } from "../badges/Badge";
import { CircularProgress, type ColorPair } from "../status/CircularProgress";
import { cn } from "../cn";
import { Icon, type IconName } from "../icons/Icon";
import { wings } from "../icons/wings";

/** Where the faint wing behind a tile's figures stands; "Static" tiles are plain. */
export const STAT_CARD_BG = {
  Static: "static",
  BottomLeft: "bl",
  BottomMid: "mid",
  BottomRight: "br",
} as const;

export type StatCardBg = (typeof STAT_CARD_BG)[keyof typeof STAT_CARD_BG];

export interface StatCardProps {
  title?: ReactNode;
  value?: ReactNode;
  /** Shown in place of the value. */
  customValue?: ReactNode;
  iconName?: IconName;
  iconClassName?: string;
  footer?: ReactNode;
  subStat?: ReactNode;
  subStatIconName?: IconName;
  subStatVariant?: BadgeVariant;
  bg?: StatCardBg;
  /** With a gradient, shows the share as a ring. */
  percentage?: number;
  gradient?: ColorPair;
  linkTo?: string;
  onClick?: () => void;
  className?: string;
  "data-walkthrough"?: string;
}

/** Half a figure would be a wrong one: a long one is smaller in a narrow tile, and goes on in a second line if it must. */
const Figure = ({ children }: { children: ReactNode }) => (
  <span
    className={cn(
      "tw:min-w-0 tw:text-xl tw:font-semibold tw:tracking-tight tw:wrap-anywhere tw:tabular-nums tw:sm:@min-[180px]:text-2xl",
      typeof children === "string" && children.length > 10 && "tw:@max-[180px]:text-base/7",
    )}
  >
    {children}
  </span>
);

/** One figure with its name. */
export function StatCard({
  title,
  value,
  customValue,
  iconName,
  iconClassName,
  footer,
  subStat,
  subStatIconName,
  subStatVariant,
  bg = "static",
  percentage,
  gradient,
  linkTo,
  onClick,
  className,
  ...rest
}: StatCardProps) {
  const figure = customValue ?? value;
  const isRing = percentage !== undefined && gradient !== undefined;
  const classes = cn(
    "tw:@container tw:relative tw:flex tw:h-full tw:w-full tw:min-w-0 tw:overflow-hidden tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-4 tw:text-left tw:text-ink tw:no-underline",
    isRing ? "tw:items-center tw:gap-4" : "tw:flex-col",
    (onClick || linkTo) && "tw:transition-colors tw:hover:border-line-strong tw:hover:bg-hover",
    className,
  );
  const content = isRing ? (
    <>
      <CircularProgress value={percentage} gradient={gradient} />
      <span className="tw:flex tw:min-w-0 tw:flex-col">
        <Figure>{figure}</Figure>
        <span className="tw:text-sm tw:text-ink-soft">{title}</span>
      </span>
    </>
  ) : (
    <>
      {/* In a narrow tile the badge stands beside the title, or below a long word, so that the figure keeps the whole width. */}
      <span className="tw:relative tw:flex tw:flex-wrap tw:items-center tw:gap-x-2">
        <span className="tw:flex tw:min-w-0 tw:grow tw:basis-full tw:items-center tw:gap-2.5 tw:@min-[270px]:basis-0">
          {iconName && (
            <Icon
              name={iconName}
              size={20}
              className={cn("tw:hidden tw:text-ink-faint tw:@min-[200px]:block", iconClassName)}
            />
          )}
          <Figure>{figure}</Figure>
        </span>
        <span className="tw:order-1 tw:mt-0.5 tw:min-w-min tw:grow tw:basis-0 tw:text-sm tw:wrap-normal tw:text-ink-soft tw:@min-[270px]:basis-full">
          {title}
        </span>
        {subStat && (
          <Badge
            size="small"
            text={subStat}
            iconName={subStatIconName}
            variant={subStatVariant}
            className="tw:order-1 tw:@min-[270px]:order-none"
          />
        )}
      </span>
      {footer && <span className="tw:relative tw:mt-auto tw:pt-3 tw:text-xs tw:text-ink-faint">{footer}</span>}
    </>
  );
  const picture = bg !== "static" && <FaintWing side={bg} />;

  if (onClick) {
    return (
      <button
        type="button"
        className={classes}
        {...rest}
        onClick={(event) => {
          event.preventDefault();
          onClick();
        }}
      >
        {picture}
        {content}
      </button>
    );
  }
  if (linkTo) {
    return (
      <Link to={linkTo} className={classes} {...rest}>
        {picture}
        {content}
      </Link>
    );
  }
  return (
    <div className={classes} {...rest}>
      {picture}
      {content}
    </div>
  );
}

/** A soft wing of the product's mark in the tile's corner. */
function FaintWing({ side }: { side: "bl" | "mid" | "br" }) {
  const wing = wings.find(({ corner }) => corner === (side === "bl" ? "tr" : "tl"));
  return (
    <svg
      viewBox={side === "bl" ? "765 60 600 370" : "95 60 600 370"}
      aria-hidden="true"
      className="tw:pointer-events-none tw:absolute tw:-right-3 tw:-bottom-3 tw:h-20 tw:fill-accent-soft tw:opacity-70"
    >
      {wing && <path d={wing.lead + wing.trail} />}
    </svg>
  );
}
