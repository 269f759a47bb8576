/*
 * Puts the passkey sign-in control into the desktop handoff layout, with that layout's passkey
 * texts.
 */
import { DesktopHandoffLayout } from "../providers/DesktopHandoffLayout";
import { PasskeySignIn } from "./PasskeySignIn";

export const DesktopPasskeyPage = () => <DesktopHandoffLayout texts="passkeys.desktop" Control={PasskeySignIn} />;
