import { useEffect } from "react";
import { cn } from "../cn";

interface FontIconProps {
  /** Classes of the icon font, such as "fa-facebook". */
  icon: string;
  size?: number;
  className?: string;
}

/** An icon of the older icon font, for what the kit's set has no drawing of. The font loads with the first one shown. */
export function FontIcon({ icon, size, className }: FontIconProps) {
  useEffect(() => {
    // Without the font the icon's place stays empty, which is all that can be done.
    import("./icon-font.css").catch(() => {});
  }, []);
  return (
    <i
      aria-hidden="true"
      style={{ fontSize: size }}
      className={cn("fa tw:inline-block tw:min-w-[1em] tw:shrink-0 tw:text-center", icon, className)}
    />
  );
}
