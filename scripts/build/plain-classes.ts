import { getDefaultConfig } from "tailwind-merge";
import type { Plugin } from "vite";
import { objectsAt } from "./plain-routes.ts";
import { readSources } from "./text-needs.ts";

/** The groups of utility classes, such as all margins, of which the code names none. */
function findUnusedGroups(): string[] {
  const classes = Array.from(readSources().values(), (code) => code.match(/\btw:[^\s"'`]+/g) ?? []).flat();
  // With the names of variants among them, such as "hover", which keep a group at worst.
  const names = [...new Set(classes.flatMap((name) => name.split(":").map((part) => part.replace(/^[!-]+/, ""))))];
  const isNamed = (start: string) => names.some((name) => name === start || name.startsWith(`${start}-`));
  return Object.entries(getDefaultConfig().classGroups)
    .filter(([, parts]) => !parts.some((part) => (typeof part === "string" ? [part] : Object.keys(part)).some(isNamed)))
    .map(([group]) => group);
}

/** What joins class names comes with every page. It leaves out the groups that no page uses. */
export const plainClasses = (): Plugin => ({
  name: "plain-classes",
  apply: "build",
  transform: {
    filter: { id: /tailwind-merge.*\.mjs$/ },
    handler(code) {
      const unused = findUnusedGroups();
      const plain = objectsAt("classGroups", this.parse(code))
        .flatMap(({ properties = [] }) => properties)
        .filter(({ key }) => unused.includes(key.name ?? key.value ?? ""))
        .reduceRight((text, { start, end }) => text.slice(0, start) + text.slice(end).replace(/^,/, ""), code);
      return { code: plain, map: null };
    },
  },
});
