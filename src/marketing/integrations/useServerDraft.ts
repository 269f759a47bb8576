import { useState } from "react";

/** A text being edited that the server holds too. It follows the server until the user types, and never overwrites that. */
export function useServerDraft(serverValue: string) {
  const [draft, setDraft] = useState(serverValue);
  const [known, setKnown] = useState(serverValue);
  const [seen, setSeen] = useState(serverValue);
  const [serverChanged, setServerChanged] = useState(false);

  function markSaved(value: string) {
    setDraft(value);
    setKnown(value);
    setServerChanged(false);
  }
  if (seen !== serverValue) {
    setSeen(serverValue);
    if (!serverChanged && serverValue !== known) {
      if (draft === known || draft.trim() === serverValue) markSaved(serverValue);
      else setServerChanged(true);
    }
  }
  return { draft, setDraft, serverChanged, loadLatest: () => markSaved(serverValue), markSaved };
}
