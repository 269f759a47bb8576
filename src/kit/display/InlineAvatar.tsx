/*
 * Draws a small badge for a name, filled with the first of these it has: children, a picture that
 * loads, or initials. Without a name it is hidden from screen readers, as there is nothing to
 * announce.
 */
import { useState, type CSSProperties, type ReactNode } from "react";
import { colourOfName, initialsOf, inkOf, withOpacity } from "./avatar";
import { cn } from "../cn";

export interface InlineAvatarProps {
  name: string | null | undefined;
  /** A picture, which gives way to the initials when it can't be loaded. */
  imageUrl?: string | null;
  color?: string;
  size?: number;
  shape?: "circle" | "rounded";
  tone?: "solid" | "ghost";
  /** Replaces the initials. */
  children?: ReactNode;
  ariaHidden?: boolean;
  className?: string;
  /**
   * When left out it follows `shape`: a quarter of `size` for "rounded", but at least 6, so 24
   * gives 6 and 40 gives 10.
   */
  borderRadius?: number | string;
  /**
   * Applied last, so it wins over the computed size, radius and colours.
   */
  style?: CSSProperties;
}

export function InlineAvatar({
  name,
  imageUrl,
  color = colourOfName(name ?? ""),
  size = 24,
  shape = "circle",
  tone = "solid",
  children,
  ariaHidden = false,
  className,
  borderRadius = shape === "circle" ? 9999 : Math.max(6, Math.round(size * 0.25)),
  style,
}: InlineAvatarProps) {
  const [failedUrl, setFailedUrl] = useState<string>();
  const paint =
    tone === "solid"
      ? { background: color, color: "black" }
      : { background: withOpacity(color, 15), color: inkOf(color), border: `1px solid ${withOpacity(color, 25)}` };
  // Text is 0.4 of the size and at least 10 pixels: 40 gives 16, while 20 would give 8 and gets
  // 10.
  const box = { width: size, height: size, minWidth: size, fontSize: Math.max(10, Math.round(size * 0.4)) };
  return (
    <span
      {...(ariaHidden || !name ? { "aria-hidden": true } : { role: "img", "aria-label": name })}
      style={{ ...box, borderRadius, ...paint, ...style }}
      className={cn(
        "tw:inline-flex tw:items-center tw:justify-center tw:overflow-hidden tw:align-middle tw:leading-none tw:font-medium tw:select-none tw:[&>img]:size-full tw:[&>img]:object-cover",
        className,
      )}
    >
      {children ||
        (imageUrl && imageUrl !== failedUrl ? (
          <img src={imageUrl} alt="" loading="lazy" onError={() => setFailedUrl(imageUrl)} />
        ) : (
          initialsOf(name ?? "")
        ))}
    </span>
  );
}
