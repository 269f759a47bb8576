/*
 * Checks which clicks dropStrayClicks lets through to a button or checkbox and which it stops at
 * the document. Each test starts the listeners, adds its controls to the page, sends hand-made
 * events and then looks at what was pressed. The tests share one document and nothing takes the
 * listeners off it, so those of an earlier test hear the events of the later ones too.
 */
import { expect, test, vi } from "vitest";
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
  // A button that leafs doesn't count as a control, so the second half gets through although the
  // click before it was on the other button.
  first!.dataset.leafs = "true";
  click(first, 2);
  expect(pressed.at(-1)).toBe("first");

  const label = document.body.appendChild(document.createElement("label"));
  const box = label.appendChild(document.createElement("input"));
  box.type = "checkbox";
  // The body holds no control, so the label's second half follows a press on nothing and is
  // stopped before it ticks the box.
  click(document.body, 1);
  click(label, 2);
  expect(box.checked).toBe(false);
  // The label stands for its box, so these three clicks are all on one control and pass: ticked,
  // unticked, ticked.
  click(label, 1);
  click(label, 2);
  click(box, 3);
  expect(box.checked).toBe(true);
});

test("a double click on what changes something does it once, and two clicks do it twice", () => {
  dropStrayClicks();
  const onClick = vi.fn();
  const button = document.body.appendChild(document.createElement("button"));
  button.dataset.confirms = "true";
  button.addEventListener("click", onClick);
  // The MouseEvent constructor takes no pointerType, so it is defined afterwards. With "touch" the
  // third press, coming at once and in the same place, would count as a second tap and be dropped.
  const press = (type: string, detail: number) => {
    const event = new MouseEvent(type, { bubbles: true, cancelable: true, detail });
    button.dispatchEvent(Object.defineProperty(event, "pointerType", { value: "mouse" }));
  };
  for (const detail of [1, 2, 1]) for (const type of ["pointerdown", "click"]) press(type, detail);
  expect(onClick).toHaveBeenCalledTimes(2);
});

test("of two quick taps in one place, the second presses nothing that has come there, though both say that they are the first", () => {
  dropStrayClicks();
  const pressed: string[] = [];
  const [approve, next] = ["approve", "next"].map((name) => {
    const button = document.body.appendChild(document.createElement("button"));
    button.addEventListener("click", ({ detail }) => pressed.push(`${name} ${detail}`));
    return button;
  });
  // More than 400 ms past the clicks of the tests before, whose listeners would otherwise take the
  // first tap for a second one.
  const start = performance.now() + 500;
  const tap = (on: Element | undefined, after: number, clientX: number, pointerType = "touch") => {
    const at = start + after;
    for (const type of ["pointerdown", "mousedown", "click"]) {
      const event = new MouseEvent(type, { bubbles: true, cancelable: true, detail: 1, clientX });
      on!.dispatchEvent(
        Object.defineProperties(event, { pointerType: { value: pointerType }, timeStamp: { value: at } }),
      );
    }
  };
  tap(approve, 0, 10);
  // 300 ms and 5 pixels after the first tap: its detail becomes 2, and as it is on another button,
  // it is dropped.
  tap(next, 300, 15);
  expect(pressed).toEqual(["approve 1"]);
  // Each of these fails one condition for a second tap: 500 ms have passed, then the finger is 75
  // pixels away, then it is a mouse.
  tap(next, 800, 15);
  tap(approve, 1000, 90);
  tap(next, 1200, 90, "mouse");
  expect(pressed.slice(1)).toEqual(["next 1", "approve 1", "next 1"]);
});

test("a click that is on its way presses nothing that a colleague's change brings under the mouse", () => {
  dropStrayClicks();
  const pressed: string[] = [];
  const [first, second] = ["first", "second"].map((name) => {
    const button = document.body.appendChild(document.createElement("button"));
    button.addEventListener("click", () => pressed.push(name));
    return button;
  });
  const send = (to: Element | undefined, type: string, at: number) => {
    const event = new MouseEvent(type, { bubbles: true, cancelable: true, detail: 1 });
    to!.dispatchEvent(Object.defineProperties(event, { pointerType: { value: "mouse" }, timeStamp: { value: at } }));
  };
  send(first, "pointerover", 1000);
  send(first, "pointermove", 1000);
  send(first, "click", 1010);
  // The second button comes under the mouse without a move, so the mouse is still aimed at the
  // first. A click 200 ms later is dropped, one after 500 ms is not.
  send(second, "pointerover", 3000);
  send(second, "click", 3200);
  expect(pressed).toEqual(["first"]);
  send(second, "click", 3500);
  expect(pressed).toEqual(["first", "second"]);
});
