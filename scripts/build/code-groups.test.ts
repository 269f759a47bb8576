import { readdirSync } from "node:fs";
import { expect, test } from "vitest";
import { groupedModules } from "./code-groups.ts";

/** A group of alternatives in which no other one stands. What only looks ahead, such as "(?!Score)", is none. */
const GROUP = /\((?!\?)((?:[^()]|\(\?[^()]*\))*)\)/;

function alternativesIn(name: string): string[] {
  const [group, alternatives = ""] = GROUP.exec(name) ?? [];
  return group ? alternatives.split("|").flatMap((each) => alternativesIn(name.replace(group, () => each))) : [name];
}

test("each module that the build puts into a group is there", () => {
  const files = readdirSync("src", { recursive: true, encoding: "utf8" })
    .filter((file) => !/\.(test|example)\./.test(file))
    .map((file) => file.replaceAll("\\", "/"));
  const isThere = (name: string) => files.some((file) => new RegExp(`^${name}`).test(file));
  expect(groupedModules.flatMap(alternativesIn).filter((name) => !isThere(name))).toEqual([]);
});
