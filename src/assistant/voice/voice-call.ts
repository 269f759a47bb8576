/*
 * Runs a spoken conversation over WebRTC. start() takes the microphone, sends an offer through the
 * API and applies the answer; the call is live once the service says so on the data channel. From
 * then on its messages become captions or work for the narrator, whose instructions go back over
 * the same channel. Each change of state passes through #set to the owner. end() aborts the signal
 * on which the release of microphone, connection and countdown hangs, so a VoiceCall serves for
 * one conversation only.
 */
import type { AgentPageContext } from "../protocol/run-records";
import {
  parseVoiceServerEvent,
  postVoiceTranscript,
  startLiveVoiceSession,
  voiceInstruction,
  type VoiceTurn,
} from "./live-voice";
import { Narrator, type VoiceAgent, type VoiceNarrationItem } from "../narrator";

export interface VoiceOptions extends VoiceAgent {
  stage?: string;
  context?: AgentPageContext;
  shouldGreetOnConnect: () => boolean;
}

export interface VoiceState {
  status: "idle" | "connecting" | "live" | "ended" | "failed";
  mode: "listening" | "speaking" | "working";
  captions: VoiceTurn[];
  muted: boolean;
  /** Why the call failed: in the server's words, else by its cause. */
  failure?: { cause: "microphone" | "unavailable" | "dropped"; message?: string | null };
  secondsLeft: number | null;
}

export const IDLE: VoiceState = { status: "idle", mode: "listening", captions: [], muted: false, secondsLeft: null };

/** What the user is told that the call is doing. */
export const activityOf = ({ status, mode, muted }: VoiceState) =>
  status !== "live" ? "connecting" : muted && mode === "listening" ? "muted" : mode;

/**
 * Expects whole seconds: 125 becomes "2:05".
 */
export const clock = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;

const CONNECT_MS = 20_000;
const PAUSE_MS = 1500;

/** One spoken conversation, from asking for the microphone to giving it back. */
export class VoiceCall {
  #state: VoiceState = { ...IDLE, status: "connecting" };
  /**
   * Stays 0 until the API has opened a session, and with 0 no transcript is posted.
   */
  #sessionId = 0;
  #microphone: MediaStream | undefined;
  #channel: RTCDataChannel | undefined;
  /**
   * What the narrator last reported. It is kept apart from the mode, which captions overwrite
   * while someone speaks.
   */
  #isWorking = false;
  #speechPause: ReturnType<typeof setTimeout> | undefined;
  /**
   * Its signal is also the flag for "ended": it cancels the session request, removes the pagehide
   * listener and stops later state changes.
   */
  readonly #over = new AbortController();
  readonly #narrator: Narrator;

  constructor(
    private readonly options: () => VoiceOptions,
    private readonly onChange: (state: VoiceState) => void,
  ) {
    this.#narrator = new Narrator(options, (text, delegationId) => this.#instruct(text, delegationId));
  }

  async start(language: string): Promise<void> {
    const { signal } = this.#over;
    // An empty change reports the initial "connecting" state to the owner.
    this.#set({});
    window.addEventListener("pagehide", () => this.end(), { signal });
    const microphone = await navigator.mediaDevices?.getUserMedia({ audio: true }).catch(() => undefined);
    // Covers a refused permission as well as a browser that offers no mediaDevices here.
    if (!microphone) return this.end({ cause: "microphone" });
    // The user may have ended the call during the permission prompt. #whenOver then stops the
    // tracks at once, and the check below keeps the call from connecting.
    this.#whenOver(() => microphone.getTracks().forEach((track) => track.stop()));
    this.#microphone = microphone;
    if (!signal.aborted) await this.#connect(microphone, language).catch(() => this.end({ cause: "unavailable" }));
  }

  end(failure?: VoiceState["failure"]): void {
    // The first end decides the outcome. Closing the connection can lead to another end as
    // "dropped", which must not replace it.
    if (this.#over.signal.aborted) return;
    // Has to come before the abort, after which #set ignores changes.
    this.#set({ status: failure ? "failed" : "ended", failure, secondsLeft: null });
    this.#over.abort();
    void postVoiceTranscript(this.#sessionId, this.#state.captions);
  }

  toggleMute(): void {
    this.#set({ muted: !this.#state.muted });
    for (const track of this.#microphone?.getAudioTracks() ?? []) track.enabled = !this.#state.muted;
  }

  narrate(item: VoiceNarrationItem): void {
    // The narrator's result says whether the agent is at work, and that sets the mode.
    if (this.#state.status === "live") this.#work(this.#narrator.narrate(item));
  }

  async #connect(microphone: MediaStream, language: string): Promise<void> {
    const peer = new RTCPeerConnection();
    const speaker = new Audio();
    // The limit starts after the microphone was granted, so a slow answer to the prompt doesn't
    // use it up. Once live, the check does nothing.
    const isLate = () => this.#state.status === "connecting" && this.end({ cause: "unavailable" });
    const deadline = setTimeout(isLate, CONNECT_MS);
    this.#whenOver(() => {
      clearTimeout(deadline);
      peer.close();
      speaker.srcObject = null;
    });
    speaker.autoplay = true;
    peer.addEventListener("track", ({ track }) => (speaker.srcObject = new MediaStream([track])));
    peer.addEventListener("connectionstatechange", () => {
      if (peer.connectionState === "failed") this.end({ cause: "dropped" });
    });
    for (const track of microphone.getTracks()) peer.addTrack(track, microphone);
    // The tracks and the channel must exist before the local description is made, or the offer
    // wouldn't contain them.
    this.#channel = peer.createDataChannel("events");
    this.#channel.addEventListener("message", ({ data }) => this.#receive(data));
    this.#channel.addEventListener("close", () => this.end({ cause: "dropped" }));
    await peer.setLocalDescription();

    const { stage, context } = this.options();
    const request = { sdp: peer.localDescription?.sdp ?? "", page: location.pathname, language, stage };
    const session = await startLiveVoiceSession(context, request, this.#over.signal);
    if (!session.ok) return this.end({ cause: "unavailable", message: session.message });
    this.#sessionId = session.sessionId;
    // Without a limit from the server there is no countdown, and secondsLeft stays null.
    if (session.maxSeconds > 0) this.#countDown(Date.now() + session.maxSeconds * 1000);
    await peer.setRemoteDescription({ type: "answer", sdp: session.sdp });
  }

  #countDown(endsAt: number): void {
    const tick = () => {
      // Counts from a fixed end time, so late ticks don't add up. With 400 ms left it still shows
      // 1; at 0 the call ends.
      const secondsLeft = Math.ceil((endsAt - Date.now()) / 1000);
      if (secondsLeft > 0) this.#set({ secondsLeft });
      else this.end();
    };
    const timer = setInterval(tick, 1000);
    this.#whenOver(() => clearInterval(timer));
    tick();
  }

  #receive(message: unknown): void {
    const event = parseVoiceServerEvent(message);
    if (event.kind === "closed") this.end();
    else if (event.kind === "heard") this.#caption("user", event.delta);
    else if (event.kind === "spoke") this.#caption("assistant", event.delta);
    else if (event.kind === "delegation")
      this.#work(this.#narrator.delegate(event.delegationId, event.pendingTranscript));
    else if (event.kind === "started") {
      this.#set({ status: "live" });
      if (this.options().shouldGreetOnConnect()) this.#instruct("Greet the operator briefly, then listen.");
    }
  }

  /**
   * Deltas of one speaker join into one turn: "Hel" and "lo" from the user become "Hello", and the
   * assistant's next delta opens a new turn.
   */
  #caption(role: VoiceTurn["role"], delta: string): void {
    const { captions } = this.#state;
    const last = captions.at(-1);
    const goesOn = last?.role === role;
    this.#set({
      captions: [...(goesOn ? captions.slice(0, -1) : captions), { role, text: goesOn ? last.text + delta : delta }],
      mode: role === "assistant" ? "speaking" : "listening",
    });
    clearTimeout(this.#speechPause);
    // No event marks the end of speech, so 1.5 seconds without a delta count as a pause. The mode
    // then returns to what #isWorking says at that moment.
    this.#speechPause = setTimeout(() => this.#work(this.#isWorking), PAUSE_MS);
  }

  #work(isWorking: boolean): void {
    this.#isWorking = isWorking;
    this.#set({ mode: isWorking ? "working" : "listening" });
  }

  #instruct(text: string, delegationId?: string): void {
    // Instructions are dropped, not queued, while the channel isn't open.
    if (this.#channel?.readyState === "open") this.#channel.send(voiceInstruction(text, delegationId));
  }

  #whenOver(release: () => void): void {
    // An aborted signal doesn't fire again, so something acquired after the end has to be released
    // directly.
    if (this.#over.signal.aborted) release();
    else this.#over.signal.addEventListener("abort", release);
  }

  #set(change: Partial<VoiceState>): void {
    if (this.#over.signal.aborted) return;
    this.#state = { ...this.#state, ...change };
    this.onChange(this.#state);
  }
}
