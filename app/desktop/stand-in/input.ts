// The runtime's input events, sent the way that the DevTools protocol takes them.
import type * as Runtime from "electron";
import type { CDPSession } from "playwright-core";

export type InputEvent = Runtime.MouseInputEvent | Runtime.MouseWheelInputEvent | Runtime.KeyboardInputEvent;

type Key = [key: string, code: string, number: number];
const named = (key: string, number: number): Key => [key, key, number];

const KEYS: Record<string, Key> = {
  enter: named("Enter", 13),
  return: named("Enter", 13),
  tab: named("Tab", 9),
  escape: named("Escape", 27),
  esc: named("Escape", 27),
  backspace: named("Backspace", 8),
  delete: named("Delete", 46),
  insert: named("Insert", 45),
  up: named("ArrowUp", 38),
  down: named("ArrowDown", 40),
  left: named("ArrowLeft", 37),
  right: named("ArrowRight", 39),
  home: named("Home", 36),
  end: named("End", 35),
  pageup: named("PageUp", 33),
  pagedown: named("PageDown", 34),
  space: [" ", "Space", 32],
  plus: ["+", "Equal", 187],
  shift: ["Shift", "ShiftLeft", 16],
  control: ["Control", "ControlLeft", 17],
  alt: ["Alt", "AltLeft", 18],
  meta: ["Meta", "MetaLeft", 91],
  ...Object.fromEntries(Array.from({ length: 12 }, (_, n) => [`f${n + 1}`, named(`F${n + 1}`, 112 + n)])),
};

const SHIFT = 8;
const MODIFIERS: Record<string, number> = { alt: 1, control: 2, ctrl: 2, meta: 4, command: 4, cmd: 4, shift: SHIFT };

export function dispatchInput(devtools: CDPSession, event: InputEvent): Promise<unknown> {
  const modifiers = (event.modifiers ?? []).reduce((bits, name) => bits | (MODIFIERS[name] ?? 0), 0);
  if ("keyCode" in event) return dispatchKey(devtools, event, modifiers);

  const at = { x: event.x, y: event.y, modifiers };
  if (event.type === "mouseWheel") {
    const { deltaX = 0, deltaY = 0 }: { x: number; deltaX?: number; deltaY?: number } = event;
    // The runtime counts a wheel's turn upwards, the protocol downwards.
    return devtools.send("Input.dispatchMouseEvent", { ...at, type: "mouseWheel", deltaX: -deltaX, deltaY: -deltaY });
  }
  if (event.type === "mouseDown" || event.type === "mouseUp") {
    const type = event.type === "mouseDown" ? "mousePressed" : "mouseReleased";
    const { button = "left", clickCount = 1 } = event;
    return devtools.send("Input.dispatchMouseEvent", { ...at, type, button, clickCount });
  }
  const button = event.modifiers?.includes("leftbuttondown") ? "left" : "none";
  return devtools.send("Input.dispatchMouseEvent", { ...at, type: "mouseMoved", button });
}

function dispatchKey(devtools: CDPSession, { type, keyCode }: Runtime.KeyboardInputEvent, modifiers: number) {
  const [key, code, number] = KEYS[keyCode.toLowerCase()] ?? characterKey(keyCode, modifiers);
  if (type === "char") {
    const text = key === "Enter" ? "\r" : keyCode.toLowerCase() in KEYS ? key : keyCode;
    return devtools.send("Input.dispatchKeyEvent", { type, text, modifiers, ...(text === "\r" && { key: "Enter" }) });
  }
  return devtools.send("Input.dispatchKeyEvent", {
    type: type === "keyUp" ? "keyUp" : "rawKeyDown",
    key,
    code,
    windowsVirtualKeyCode: number,
    modifiers,
  });
}

function characterKey(character: string, modifiers: number): Key {
  const upper = character.toUpperCase();
  const key = modifiers & SHIFT ? upper : character.toLowerCase();
  if (/^[A-Z]$/.test(upper)) return [key, `Key${upper}`, upper.charCodeAt(0)];
  return /^\d$/.test(upper) ? [key, `Digit${upper}`, upper.charCodeAt(0)] : [key, "", 0];
}
