// Keys as the model names them, in the runtime's names.
import type { KeyboardInputEvent } from "electron";

type Modifier = NonNullable<KeyboardInputEvent["modifiers"]>[number];

interface KeyPress {
  keyCode: string;
  modifiers: Modifier[];
  /** What the key writes into a field, or sends a form with. */
  character?: string;
}

const MODIFIERS = new Map<string, Modifier>([
  ["ctrl", "control"],
  ["control", "control"],
  ["cmd", "meta"],
  ["meta", "meta"],
  ["super", "meta"],
  ["alt", "alt"],
  ["option", "alt"],
  ["shift", "shift"],
]);

const KEY_CODES = new Map<string, string>([
  ["enter", "Return"],
  ["return", "Return"],
  ["kp_enter", "Return"],
  ["esc", "Escape"],
  ["escape", "Escape"],
  ["backspace", "Backspace"],
  ["delete", "Delete"],
  ["del", "Delete"],
  ["insert", "Insert"],
  ["tab", "Tab"],
  ["space", "Space"],
  ["up", "Up"],
  ["arrowup", "Up"],
  ["down", "Down"],
  ["arrowdown", "Down"],
  ["left", "Left"],
  ["arrowleft", "Left"],
  ["right", "Right"],
  ["arrowright", "Right"],
  ["home", "Home"],
  ["end", "End"],
  ["pageup", "PageUp"],
  ["page_up", "PageUp"],
  ["prior", "PageUp"],
  ["pagedown", "PageDown"],
  ["page_down", "PageDown"],
  ["next", "PageDown"],
  ["plus", "Plus"],
  ["minus", "-"],
]);

/**
 * Keys that write something although their code is longer than one character. For one-character
 * codes `parseKeyPress` takes the code itself.
 */
const CHARACTERS: Record<string, string> = { Return: "\r", Space: " ", Plus: "+" };

/**
 * Case is ignored only for the lookup. A name that isn't in the table comes back as it was given.
 */
export function keyCodeOf(name: string): string {
  return KEY_CODES.get(name.toLowerCase()) ?? name;
}

/** Reads a text such as "ctrl+shift+t"; nothing when it names no key. */
export function parseKeyPress(text: string): KeyPress | undefined {
  const parts = text
    .split("+")
    .map((part) => part.trim())
    .filter(Boolean);
  // The last part is the key and what stands before it are modifiers: "ctrl+shift+t" gives "t"
  // with control and shift. A lone "+" splits into blanks and names no key, so that key has to be
  // called "plus".
  const name = parts.pop();
  if (name === undefined) return undefined;
  const modifiers = parts.flatMap((part) => MODIFIERS.get(part.toLowerCase()) ?? []);
  const keyCode = keyCodeOf(name);
  // Also true without any modifier. With control, alt or meta held the press is a shortcut, so it
  // gets no `character`.
  const writes = modifiers.every((modifier) => modifier === "shift");
  const character = CHARACTERS[keyCode] ?? (keyCode.length === 1 ? keyCode : undefined);
  // Spreading false or undefined adds nothing, so `character` is absent rather than undefined when
  // the key writes nothing.
  return { keyCode, modifiers, ...(writes && character && { character }) };
}
