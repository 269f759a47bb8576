/*
 * Connects the dashboard tabs' channels to the Google, Apple and passkey sign-ins. One
 * PasskeyHandoffs serves all requests, so an id from prepare is found again by complete and
 * cancel.
 */
import { app } from "electron";
import { answerTab } from "../page-channels";
import { appleSignInDesktop } from "./apple";
import type { SignInSystem } from "./auth-session";
import { googleSignInDesktop } from "./google";
import { loadMacAuthAddon } from "./mac-auth";
import { PasskeyHandoffs } from "./passkey";

/** Lets the dashboard's tabs sign in outside themselves. */
export function registerSignIn(): void {
  const handoffs = new PasskeyHandoffs(app.isPackaged);
  // Electron sets process.mas only in Mac App Store builds; elsewhere it is undefined and the
  // comparison gives false.
  const system = (): SignInSystem => ({ addon: loadMacAuthAddon(), isStoreBuild: process.mas === true });

  answerTab("desktop:google-sign-in", () => googleSignInDesktop(system()));
  // A page can send values of any type, so arguments are made strings first.
  answerTab("desktop:apple-sign-in", (_tab, nonce) => appleSignInDesktop(String(nonce), system()));
  answerTab("desktop:passkey-handoff-prepare", () => handoffs.prepare());
  answerTab("desktop:passkey-handoff-complete", (_tab, id, url) =>
    handoffs.complete(String(id), String(url), system()),
  );
  answerTab("desktop:passkey-handoff-cancel", (_tab, id) => handoffs.cancel(String(id)));
  answerTab("desktop:passkey-enrollment-open", (_tab, url) => handoffs.openEnrolment(String(url)));
}
