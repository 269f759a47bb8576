import { clsx, type ClassValue } from "clsx";
import { extendTailwindMerge } from "tailwind-merge";

export { cva } from "class-variance-authority";

const merge = extendTailwindMerge({
  prefix: "tw",
  extend: {
    theme: {
      text: ["2xs", "xs", "sm", "base", "lg", "xl", "2xl", "3xl"],
      radius: ["tag", "control", "card", "panel", "full"],
      shadow: ["raised", "floating", "modal"],
    },
  },
});

/** Joins class names; when two utility classes set the same style, the later one wins. */
export const cn = (...values: ClassValue[]): string => merge(clsx(values));
