/*
 * Checks how chosen ticket ids become names: a plain type, a group chosen in part and a group
 * chosen whole.
 */
import { expect, test } from "vitest";
import { ticketNamesOf } from "./useTicketNames";

test("chosen time slots go by their days, and by their hours where others of that day aren't chosen", () => {
  const slot = (value: string, label: string) => ({ value, label });
  const days = [
    { value: "9", label: "Sat 9", times: [slot("1", "14:00"), slot("2", "18:00")] },
    { value: "10", label: "Sun 10", times: [slot("3", "14:00"), slot("4", "18:00")] },
  ];
  const choices = [
    { value: "0", label: "Balcony", ids: ["0"] },
    { value: "1", label: "Pantomime", ids: ["1", "2", "3", "4"], days },
  ];
  expect(ticketNamesOf(choices, ["0"])).toEqual(["Balcony"]);
  // Both times of Sat 9 are chosen, so the day stands alone; Sun 10 has only slot 4, so its hour
  // is added.
  expect(ticketNamesOf(choices, ["1", "2", "4"])).toEqual(["Pantomime: Sat 9 · Sun 10, 18:00"]);
  expect(ticketNamesOf(choices, ["1", "2", "3", "4"])).toEqual(["Pantomime"]);
});
