import { useId, useSyncExternalStore, type SVGProps } from "react";
import { cn } from "../cn";
import type { IconDrawing, IconName } from "./icon-drawings";

export type { IconName };

let loaded: { IconDrawing: typeof IconDrawing } | undefined;
let loading: Promise<void> | undefined;

/** Fetches the drawings, which are no part of the first page. After a failure the next icon tries again. */
export function loadIcons(): Promise<void> {
  loading ??= import("./icon-drawings").then(
    (drawings) => void (loaded = drawings),
    () => (loading = undefined),
  );
  return loading;
}

function whenLoaded(redraw: () => void) {
  let isShown = true;
  if (!loaded) void loadIcons().then(() => isShown && redraw());
  return () => void (isShown = false);
}

export interface IconProps extends Omit<SVGProps<SVGSVGElement>, "name"> {
  name: IconName;
  /** Width and height in pixels; without it line icons are 16 px and pictures keep their own size. */
  size?: number;
  title?: string;
  titleId?: string;
}

export function Icon({
  name,
  size,
  title = name === "gdrive-ico" ? name : undefined,
  titleId,
  className,
  ...rest
}: IconProps) {
  const drawings = useSyncExternalStore(
    whenLoaded,
    () => loaded,
    () => loaded,
  );
  const ownId = useId();
  const labelled = title ? (titleId ?? ownId) : undefined;
  const props = {
    ...(size !== undefined && { width: size, height: size }),
    ...(labelled || rest["aria-label"] ? { role: "img", "aria-labelledby": labelled } : { "aria-hidden": true }),
    ...rest,
    className: cn("tw:shrink-0", className),
    children: labelled && <title id={labelled}>{title}</title>,
  };
  return drawings ? <drawings.IconDrawing name={name} {...props} /> : <svg width={16} height={16} {...props} />;
}
