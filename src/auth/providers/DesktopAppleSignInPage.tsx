/*
 * Puts the Apple button on the page that leads back to the desktop application.
 */
import { AppleSignInButton } from "./AppleSignInButton";
import { DesktopHandoffLayout } from "./DesktopHandoffLayout";

export const DesktopAppleSignInPage = () => (
  <DesktopHandoffLayout texts="appleSignIn.desktop" Control={AppleSignInButton} />
);
