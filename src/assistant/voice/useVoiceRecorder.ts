/*
 * Records one piece of audio at a time and returns it with a file extension. start() asks for the
 * microphone and leaves the recorder, with a promise of its audio, in a ref; stop() takes both
 * out, waits for the audio and releases the microphone. The status follows these steps for the
 * buttons.
 */
import { useEffect, useRef, useState } from "react";
import type { Recording } from "../agent-stream";

const release = (microphone: MediaStream) => microphone.getTracks().forEach((track) => track.stop());

/** Records the microphone, which it gives back when it stops and when the screen goes. */
export function useVoiceRecorder() {
  const [status, setStatus] = useState<"idle" | "starting" | "recording">("idle");
  const running = useRef<{ recorder: MediaRecorder; audio: Promise<Blob> }>(undefined);
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    const current = running;
    return () => {
      isShown.current = false;
      if (current.current) release(current.current.recorder.stream);
    };
  }, []);

  /** Whether the microphone could be used. */
  async function start(): Promise<boolean> {
    setStatus("starting");
    let microphone: MediaStream | undefined;
    try {
      microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
      // The permission prompt can outlast the screen. Throwing leads to the catch below, which
      // turns the microphone off again.
      if (!isShown.current) throw new Error("The screen has gone");
      const recorder = new MediaRecorder(microphone);
      // Started without a time slice, the recorder delivers its data once, after stop(), so the
      // first event holds the whole recording.
      const audio = new Promise<Blob>((resolve) =>
        recorder.addEventListener("dataavailable", ({ data }) => resolve(data)),
      );
      recorder.start();
      running.current = { recorder, audio };
      setStatus("recording");
      return true;
    } catch {
      if (microphone) release(microphone);
      setStatus("idle");
      return false;
    }
  }

  /** Nothing where nothing was recorded, or another call has taken the recording. */
  async function stop(): Promise<Recording | undefined> {
    const taken = running.current;
    if (!taken) return undefined;
    // Cleared before the wait, so a second stop() finds nothing and can't return the same audio
    // twice.
    running.current = undefined;
    taken.recorder.stop();
    const audio = await taken.audio;
    release(taken.recorder.stream);
    setStatus("idle");
    // "audio/mp4" gives "mp4" and "audio/ogg;codecs=opus" gives "ogg"; any other type is named
    // "webm".
    return audio.size ? { audio, extension: /mp4|ogg/.exec(audio.type)?.[0] ?? "webm" } : undefined;
  }

  return { isStarting: status === "starting", isRecording: status === "recording", start, stop };
}
