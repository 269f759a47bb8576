/*
 * Checks how a pasted list is parted into new and known people, including repeats within the paste
 * itself.
 */
import { expect, test } from "vitest";
import { partListed } from "./part-listed";

test("whoever is on the list already, or twice in what was pasted, isn't added again", () => {
  const pasted = [
    { name: "ann lee ", email: "" },
    { name: "Bob Ray", email: "bob@one.example" },
    { name: "Bob Ray", email: "bob@two.example" },
    { name: "Bob Ray", email: "BOB@one.example" },
  ];
  // Ann's pasted row has no email, so her name alone matches. The fourth row equals the second
  // once case is ignored, while the third has another email and stays fresh.
  const { fresh, known } = partListed(pasted, [{ name: "Ann Lee", email: "ann@rig.example" }], (each) => each);
  expect(fresh).toEqual([pasted[1], pasted[2]]);
  expect(known).toEqual([pasted[0], pasted[3]]);
});
