import type { MapShape } from "./map-geometry";

/** An area with a trader's symbol, or one that is called a pitch. */
export const isPitch = ({
  kind,
  icon,
  name,
}: Pick<MapShape, "kind"> & { icon: string | null; name: string }): boolean =>
  kind === "area" && (icon === "trader" || /^pitch\b/i.test(name));
