/*
 * Collects the quoted relative and "@/" paths in the code of five folders, keeps those that lead
 * out of the importing file's own area, and expects each non-test file directly in an area's
 * folder to be among them.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";

const IMPORTED = /"((?:\.{1,2}|@)\/[^"\n]+)"/g;
const LAYERS = ["app", "i18n", "kernel", "kit", "test"];

test("each file at the top of an area is used outside it, or else lies in one of its folders", () => {
  // A new folder in src counts as an area unless LAYERS names it.
  const areas = readdirSync("src").filter((folder) => !LAYERS.includes(folder));
  const used = new Set<string>();
  for (const root of ["src", "local-api", "scripts", "app", "tests"])
    for (const file of readdirSync(root, { recursive: true, encoding: "utf8" })) {
      if (!/\.(tsx?|mjs)$/.test(file)) continue;
      const path = join(root, file);
      for (const [, name = ""] of readFileSync(path, "utf8").matchAll(IMPORTED)) {
        const target = name.startsWith("@/") ? join("src", name.slice(2)) : join(path, "..", name);
        const [, area = ""] = target.split("/");
        // From src/orders/page.tsx, "../events/list.ts" becomes src/events/list; extensions go on
        // both sides of the comparison, so imports with and without one match.
        if (!path.startsWith(join("src", area, "/"))) used.add(target.replace(/\.tsx?$/, ""));
      }
    }
  const inner = areas.flatMap((area) =>
    readdirSync(join("src", area))
      .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
      .map((file) => join("src", area, file))
      .filter((path) => !used.has(path.replace(/\.tsx?$/, ""))),
  );
  expect(inner).toEqual([]);
});
