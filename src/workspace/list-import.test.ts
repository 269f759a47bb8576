import { expect, it } from "vitest";
import { parseCrewCsv } from "./sheets/csv-lists";
import { planImport } from "./list-import";

const person = (id: string, name: string, email: string | null = null) => ({ id, version: 1, name, email, role: "" });
const ADA = person("1", "Ada", "ada@a.example");

it.each([
  ["Name,Email,Role\nada,ADA@a.example,Rigger", [["1", { name: "ada", email: "ADA@a.example", role: "Rigger" }]]],
  ["Name,Email\nAda,ada@b.example", [[undefined]]],
  ["Name,Role\nAda,Rigger", [["1", { role: "Rigger" }]]],
  ["Name,Email\nAda,ada@a.example", [["1", {}]]],
  ["Name,Phone\nAda,", [["1", {}]]],
  ["Name\nBo\nBo", ["unclear", "unclear"]],
  ["Name,Email\nCy,cy@c.example\nCy,cy@c.example", [[undefined], "repeated"]],
  ["Name\nDee\nDee", [[undefined], [undefined]]],
  ["Name,Role\n,Rigger", [undefined]],
])("%j means %j for the list", (text, expected) => {
  const { steps, leftOut } = planImport([ADA, person("2", "Bo"), person("3", "Bo")], parseCrewCsv(text), "name");
  const taken = steps.map(({ record, changes }) => (record ? [record.id, changes] : [undefined]));
  expect([...taken, ...leftOut.map(({ reason }) => reason)]).toEqual(expected);
});
