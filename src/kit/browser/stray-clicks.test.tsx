import { expect, test } from "vitest";
import { dropStrayClicks } from "./stray-clicks";

test("the second half of a double click presses nothing that has come under the pointer meanwhile", () => {
  dropStrayClicks();
  const pressed: string[] = [];
  const [first, second] = ["first", "second"].map((name) => {
    const button = document.body.appendChild(document.createElement("button"));
    button.addEventListener("click", () => pressed.push(name));
    return button;
  });
  const click = (button: Element | undefined, detail: number) =>
    button!.dispatchEvent(new MouseEvent("click", { bubbles: true, cancelable: true, detail }));
  click(first, 1);
  click(second, 2);
  expect(pressed).toEqual(["first"]);
  click(second, 1);
  click(second, 2);
  expect(pressed).toEqual(["first", "second", "second"]);
  first!.dataset.leafs = "true";
  click(first, 2);
  expect(pressed.at(-1)).toBe("first");
});
