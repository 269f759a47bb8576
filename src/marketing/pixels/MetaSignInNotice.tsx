/*
 * Explains the state of Meta's sign-in and offers the button that starts it. In the desktop app a
 * failed attempt leads to the browser instead.
 */
import { useTranslation } from "react-i18next";
import { isDesktop } from "@/kernel/desktop";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import type { useMetaSignIn } from "./meta-graph";

/** Stands in for what needs Meta's sign-in. Its button stays, because a browser may have blocked Meta's window. */
export function MetaSignInNotice({ signIn }: { signIn: ReturnType<typeof useMetaSignIn> }) {
  const { t } = useTranslation("events", { keyPrefix: "metaSignIn" });
  // Here the button opens the current path in a browser and doesn't try again. `pathname` leaves
  // out the query and the hash.
  if (signIn.isError && isDesktop())
    return (
      <Callout role="alert" iconName="info">
        <p>{t("desktop")}</p>
        <Button
          variant="tertiary"
          size="xs"
          fitContent
          onClick={() => window.open(shareableAddressOf(location.pathname), "_blank", "noopener")}
        >
          {t("openInBrowser")}
        </Button>
      </Callout>
    );
  // A success counts as "declined" because the caller shows this only without a token, and
  // `signInToMeta` resolves to null when the user doesn't sign in.
  return (
    <Callout role={signIn.isError ? "alert" : "status"} iconName={signIn.isError ? "error-circle" : "info"}>
      <p>{t(signIn.isError ? "failed" : signIn.isSuccess ? "declined" : "needed")}</p>
      <Button variant="tertiary" size="xs" fitContent onClick={() => signIn.mutate()}>
        {t("action")}
      </Button>
    </Callout>
  );
}
