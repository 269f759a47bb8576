import type { Placement } from "@floating-ui/react";
import { useState, type ComponentPropsWithoutRef } from "react";
import { cn } from "../cn";
import { OverlayTrigger } from "../popups/OverlayTrigger";

interface TruncatedTextProps extends Omit<ComponentPropsWithoutRef<"span">, "children"> {
  text?: string | null;
  placement?: Placement;
}

/** One line of text; when it is cut, pointing at it shows all of it. */
export function TruncatedText({ text, placement = "top", className, ...rest }: TruncatedTextProps) {
  const [isCut, setCut] = useState(false);
  // Measured as the pointer arrives: a table of these needs no observer for each cell.
  const measure = ({ currentTarget: line }: { currentTarget: HTMLElement }) =>
    setCut(line.scrollWidth > line.clientWidth);
  return (
    <OverlayTrigger
      tooltip={text}
      hideTooltip={!isCut}
      interactive
      placement={placement}
      offsetValue={4}
      onMouseOver={measure}
      onFocus={measure}
    >
      <span className={cn("tw:block tw:w-full tw:min-w-0 tw:truncate", className)} {...rest}>
        {text}
      </span>
    </OverlayTrigger>
  );
}
