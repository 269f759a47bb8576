/*
 * Makes a VoiceCall usable from React: each state that the call reports becomes component state,
 * and the returned controls forward to the call held in a ref. The options sit in a second ref,
 * renewed after each render, so a long call uses the current callbacks although the controls are
 * made only once.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import type { VoiceNarrationItem } from "./narrator";
import { IDLE, VoiceCall, type VoiceOptions } from "./voice/voice-call";

/** A spoken conversation with the assistant. It ends when the screen goes; its functions keep their identity. */
export function useAssistantVoiceSession(options: VoiceOptions) {
  const { t, i18n } = useTranslation("agent");
  const [{ failure, ...state }, setState] = useState(IDLE);
  const call = useRef<VoiceCall>(undefined);
  const latest = useRef({ options, language: i18n.language });
  useLayoutEffect(() => void (latest.current = { options, language: i18n.language }));

  const controls = useMemo(
    () => ({
      start(): void {
        // An ended call reports no further states, so the previous one can't overwrite what the
        // new one shows.
        call.current?.end();
        call.current = new VoiceCall(() => latest.current.options, setState);
        void call.current.start(latest.current.language);
      },
      end: (): void => call.current?.end(),
      toggleMute: (): void => call.current?.toggleMute(),
      handleAgentEvent: (event: VoiceNarrationItem): void => call.current?.narrate(event),
    }),
    [],
  );
  useEffect(() => controls.end, [controls]);

  return { ...state, ...controls, message: failure ? (failure.message ?? t(`call.failed.${failure.cause}`)) : null };
}
