import type { EventRow } from "../../world.ts";

/** What the assistant makes of a request such as "tell Saturday's stewards the gates open 30 minutes early". */
export function draftMessage({ displayName }: EventRow, prompt: string) {
  const told =
    /^(?:please\s+)?(?:tell|ask|let|remind|message)\s+(.+?)\s+(?:that\s+|know\s+(?:that\s+)?)?((?:the|we|our|there|to|a|an)\b.+)$/i;
  const said = (told.exec(prompt.trim())?.[2] ?? prompt).trim().replace(/[.!]*$/, "");
  const sentence = `${said[0]!.toUpperCase()}${said.slice(1)}.`;
  return {
    subject: `${displayName}: ${said}`.slice(0, 120),
    body: `Hello {first_name},\n\n${sentence}\n\nThank you for being part of ${displayName}.`,
    sms: `${displayName}: ${sentence}`,
  };
}
