/*
 * Tests `keepFocus` on real elements in one document that the tests share. Its listeners are added
 * once, before the tests, and stay on for all of them. The helpers play the browser's part when a
 * focused button is switched off and on.
 */
import { fireEvent } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { enterModal } from "../dialogs/modal-stack";
import { keepFocus } from "./lasting-focus";

keepFocus();
// A build may join it with a page that does so, too.
keepFocus();
const [call, other] = ["call", "other"].map(() => document.body.appendChild(document.createElement("button")));
const nowhere = document.body.appendChild(document.createElement("input"));
/**
 * A timer runs after pending microtasks, so the mutation observer has seen the change by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

/**
 * The wait must come before the focus moves: the observer remembers the button only while it is
 * still the active element. Focusing and blurring the input then leaves the focus on the body.
 */
async function disable(button: HTMLButtonElement) {
  button.disabled = true;
  await settle();
  // Browsers take the focus away before they draw the page again.
  nowhere.focus();
  nowhere.blur();
}

async function enable(button: HTMLButtonElement) {
  button.disabled = false;
  await settle();
}

test("a button that is off during its request keeps the focus, unless it has gone elsewhere meanwhile", async () => {
  call!.focus();
  await disable(call!);
  expect(document.activeElement).toBe(document.body);
  await enable(call!);
  expect(document.activeElement).toBe(call);

  await disable(call!);
  other!.focus();
  await enable(call!);
  expect(document.activeElement).toBe(other);
});

test("a held Enter presses on only what it began on, as it was then", async () => {
  // `fireEvent` returns false when a listener has prevented the default, so true means that the
  // key presses.
  const isPressed = (button: Element, repeat: boolean) => fireEvent.keyDown(button, { key: "Enter", repeat });
  call!.focus();
  expect([isPressed(call!, false), isPressed(call!, true)]).toEqual([true, true]);
  expect([isPressed(other!, true), isPressed(nowhere, true)]).toEqual([false, false]);
  await disable(call!);
  await enable(call!);
  // Switching the button off forgot the held key, so its repeat is refused even with the focus
  // back, and only a new press counts.
  expect([isPressed(call!, true), isPressed(call!, false)]).toEqual([false, true]);
});

test.each(["question", "menu"])(
  "a trembling key doesn't answer the %s that it has just opened, but goes on after another key",
  async (kind) => {
    const onPress = vi.fn();
    // Takes the button out of the layer in which the run before left it.
    document.body.append(other!);
    call!.addEventListener("click", () => other!.focus());
    other!.addEventListener("click", onPress);
    call!.focus();
    // With no layer open, two quick presses count as two: the first moves the focus and the second
    // clicks.
    await userEvent.keyboard("{Enter}{Enter}");
    expect(onPress).toHaveBeenCalledOnce();
    onPress.mockClear();
    const layer = document.body.appendChild(document.createElement("div"));
    layer.append(other!);
    if (kind === "menu") layer.role = "menu";
    const leave = kind === "question" ? enterModal(layer) : undefined;
    call!.focus();
    await userEvent.keyboard("{Enter}{Enter}");
    expect(onPress).not.toHaveBeenCalled();
    // Any other key ends the trembling at once, so this Enter needn't wait for the time limit.
    await userEvent.keyboard("{Tab}{Shift>}{Tab}{/Shift}{Enter}");
    expect(onPress).toHaveBeenCalledOnce();
    leave?.();
  },
);

test("a trembling key doesn't answer the question of a form whose button is off meanwhile", async () => {
  call!.focus();
  fireEvent.keyDown(call!, { key: "Enter" });
  await disable(call!);
  const leave = enterModal(other!);
  // The pressed button was forgotten when it went off, and a layer doesn't contain null, so the
  // key still counts as the old press.
  expect(fireEvent.keyDown(other!, { key: "Enter" })).toBe(false);
  leave();
  await enable(call!);
});

test("Enter on a tick box neither sends its form nor undoes what Space has ticked", async () => {
  const onSubmit = vi.fn((event: Event) => event.preventDefault());
  const form = document.body.appendChild(document.createElement("form"));
  form.innerHTML = `<input type="checkbox" /><button></button>`;
  form.addEventListener("submit", onSubmit);
  const box = form.querySelector("input")!;
  box.focus();
  await userEvent.keyboard(" {Enter}");
  expect([box.checked, onSubmit.mock.calls.length]).toEqual([true, 0]);
});
