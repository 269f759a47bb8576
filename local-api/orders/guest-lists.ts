// What the lists of guest tickets, invitations and delegations share.
import type { Problems } from "../answers.ts";
import { slotStartOf, soldNameOf, ticketTypes } from "../tickets/inventory.ts";
import type { World } from "../world.ts";

/** With the time of a slot: "Pottery Wheel: Workshop Place, 2027-02-11 14:00". */
export function typeNameOf(world: World, typeId: string): string {
  const type = ticketTypes(world).find(typeId);
  return [soldNameOf(type), slotStartOf(type)?.slice(0, 16)].filter(Boolean).join(", ");
}

export const emailProblem = (email: unknown) =>
  !/^\S+@\S+$/.test(typeof email === "string" ? email : "") && "Enter an email address";

/** The problems of a list's rows, under names such as "recipients[2].email". */
export const rowProblems = <Row>(name: string, rows: Row[], check: (row: Row) => Problems): Problems =>
  Object.fromEntries(
    rows.flatMap((row, place) =>
      Object.entries(check(row)).map(([field, problem]) => [`${name}[${place}].${field}`, problem]),
    ),
  );

const collator = new Intl.Collator("en", { numeric: true });

/** Rows that are alike keep their order, turned round with the rest. */
export function sortedBy<Row>(rows: Row[], valueOf: (row: Row) => unknown, direction = "desc"): Row[] {
  const rising = rows.toSorted((a, b) => collator.compare(String(valueOf(a)), String(valueOf(b))));
  return direction === "asc" ? rising : rising.toReversed();
}
