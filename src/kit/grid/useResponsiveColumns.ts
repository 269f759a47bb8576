import { useWindowWidth } from "../browser/useWindowWidth";

/** The number of columns for the window's width, at least one. */
export const useResponsiveColumns = (columnsForWidth: (width: number) => number): number =>
  useWindowWidth((width) => Math.max(1, Math.floor(columnsForWidth(width)) || 1));
