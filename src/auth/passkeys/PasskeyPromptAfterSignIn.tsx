/*
 * Mounts the lazily loaded passkey prompt once a sign-in has been marked in this tab and a user is
 * known.
 */
import { useEffect, useState } from "react";
import { asyncComponent } from "@/kernel/async-component";
import { useAppSelector } from "@/kernel/store/store";
import { hasPromptAfterLogin, PROMPT_MARKED_EVENT } from "./enrollment-state";

const Prompt = asyncComponent(async () => (await import("./PasskeyEnrollmentPrompt")).PasskeyEnrollmentPrompt);

/** Loads the passkey prompt only for those who have just signed in. */
export function PasskeyPromptAfterSignIn() {
  const userId = useAppSelector((state) => state.auth.user?.id);
  // Starts at 1 when the mark was set before this component mounted, as its event has then been
  // missed.
  const [signIns, setSignIns] = useState(() => Number(hasPromptAfterLogin()));
  useEffect(() => {
    const count = () => setSignIns((before) => before + 1);
    window.addEventListener(PROMPT_MARKED_EVENT, count);
    return () => window.removeEventListener(PROMPT_MARKED_EVENT, count);
  }, []);
  // A new mark changes the key, so the prompt remounts and its effect reads the mark again, even
  // for the same user.
  return userId && signIns ? <Prompt key={`${userId} ${signIns}`} userId={userId} /> : null;
}
