import { expect, test } from "vitest";
import { ticketNamesOf } from "./holders";

test("chosen time slots go by their group, with how many of its slots they are", () => {
  const types = ["Balcony", "Press", "Tour", "Tour", "Tour"].map((name, id) => ({
    id: String(id),
    displayName: name,
    slotGroupName: name === "Tour" ? name : null,
  }));
  expect(ticketNamesOf(types, ["0", "2", "4"])).toEqual(["Balcony", "Tour (2/3)"]);
});
