/*
 * Shows three copy controls for the same address: a bare icon, an icon with a label, and the
 * bordered button look.
 */
import { Clipboard } from "./Clipboard";

export default function ClipboardExample() {
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-4">
      <Clipboard text="https://example.com/summer" />
      <Clipboard text="https://example.com/summer" label="Copy link" iconName="link" />
      <Clipboard text="https://example.com/summer" label="Copy link" variant="glass-button" />
    </div>
  );
}
