/*
 * Runs the first step of sign-up: a visitor says what they are here for and gives an email, and
 * the server's answer decides where they go next. On submit the page asks whether the address has
 * an account, writes the answers into the current history entry, then moves to the sign-in or the
 * account creation route with those answers in router state. Somebody who picks ticket buying gets
 * a link to the ticket site in place of the email field, bot check and provider buttons. The bot
 * check's token sits in component state until the account request takes it along.
 */
import "@fontsource-variable/inter/wght.css";
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useNavigate } from "react-router";
import { getSignupAttribution } from "@/kernel/acquisition/attribution";
import { removeCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { appConfig } from "@/kernel/config";
import { trackPixelEvent } from "@/kernel/pixel";
import { BotCheckWidget, type BotCheckHandle } from "@/kit/inputs/BotCheckWidget";
import { Icon } from "@/kit/icons/Icon";
import { ShownFailure } from "@/kernel/api/failures";
import { RadioField } from "@/kit/form/fields";
import { routerText } from "../page/arrival";
import { AuthLayout } from "../AuthLayout";
import { AuthButton, AuthForm, AuthSubmit } from "../AuthForm";
import { serverMessageOf } from "../page/failure";
import { EmailField } from "../fields";
import { readFragmentEmail } from "../handoff/fragment-email";
import { organiserSetupDestination } from "../organiser-setup/setup-destination";
import { withPostAuthNext } from "../post-auth-next";
import { OtherWaysIn } from "../providers/OtherWaysIn";
import { usePageTitle } from "../page/usePageTitle";
import { useTicketSite } from "../useTicketSite";
import { AlreadySetUp } from "./AlreadySetUp";
import { requestDashboardAccess, updateSignupCustomer } from "./signup";
import { TICKET_BUYER, validateSignupStart, VISITOR_KINDS, type SignupStart } from "./signup-start";
import { onSignupAccountFound, onSignupAccountMissing } from "./tracking";
import { useSignupEntry } from "./useSignupEntry";

export function SignupStartPage() {
  const { t } = useTranslation("auth");
  const { pathname, search, state } = useLocation();
  const navigate = useNavigate();
  const referral = useSignupEntry();
  const ticketSite = useTicketSite();
  const botCheck = useRef<BotCheckHandle>(null);
  const [botProtectionToken, setBotProtectionToken] = useState<string | null>(null);
  // The initializer runs on mount alone, so the later rewrite of the history entry does not reset
  // the form. Router state wins over an email from the URL, and an email in the fragment wins over
  // the `email` query parameter. With no saved answer, a search that leads to an organiser set-up
  // preselects "1".
  const [initialValues] = useState<SignupStart>(() => {
    const passed = readFragmentEmail() || new URLSearchParams(search).get("email");
    return {
      email: routerText(state, "email") ?? passed ?? "",
      best_describe: routerText(state, "best_describe") ?? (organiserSetupDestination(search) ? "1" : ""),
    };
  });
  usePageTitle(t("newSignup.pageTitle"));

  // Gives true when the request succeeds and false when it fails, except for a failure whose
  // message has the text tested below. That one is thrown on, so `goOn` stops before it navigates
  // or tracks anything.
  async function hasAccount(email: string): Promise<boolean> {
    try {
      await requestDashboardAccess(email, botProtectionToken ?? undefined);
      return true;
    } catch (failure) {
      if (!serverMessageOf(failure)?.includes("twitch")) return false;
      // A bot check token can be redeemed once, so the widget has to issue another before the next
      // submit.
      botCheck.current?.reset();
      throw new ShownFailure(t("signupPage.botCheckFailed"));
    }
  }

  async function goOn({ email: typed, best_describe }: SignupStart): Promise<void> {
    const email = typed.trim();
    const signupAttribution = getSignupAttribution({ state });
    const isKnown = await hasAccount(email);
    // The browser's back button then returns to the answers as they were given.
    await navigate(pathname + search, { replace: true, state: { email, best_describe, signupAttribution } });
    trackPixelEvent(isKnown ? "CustomerHasAccount" : "CustomerHasNoAccount", { email });
    if (isKnown) {
      // The old session cookie goes before the sign-in route opens, so signing in does not start
      // out with it.
      removeCookie(SESSION_COOKIE);
      onSignupAccountFound();
      return navigate(withPostAuthNext("/welcome/sign-in", search), { state: { email, signupAttribution } });
    }
    onSignupAccountMissing();
    // Account creation also receives the referral and the visitor's kind, which the sign-in route
    // above is not given.
    return navigate(withPostAuthNext("/welcome/create-account", search), {
      state: { email, referral, best_describe, signupAttribution },
    });
  }

  // Adds the attribution to the customer after a provider sign-in, and the visitor's kind if one
  // is picked. An empty `best_describe` spreads to nothing, so the key is left out rather than
  // sent blank.
  function noteProviderSignup(best_describe: string): void {
    const attributes = { ...getSignupAttribution({ state }), ...(best_describe && { best_describe }) };
    // Nothing waits for this update and its failure is swallowed, so it cannot hold up the
    // sign-in.
    updateSignupCustomer({ data: { type: "customer", attributes } }).catch(() => {});
  }

  return (
    <AuthLayout className="sign-up-layout tw:[--auth-width:440px]!" title={t("signUp")} subtitle={<AlreadySetUp />}>
      <AuthForm initialValues={initialValues} validate={(values) => validateSignupStart(values, t)} onSubmit={goOn}>
        {({ values }) => (
          <>
            <RadioField
              required
              name="best_describe"
              label={t("signupPage.bestDescribeLabel")}
              options={VISITOR_KINDS.map((value) => ({ value, label: t(`signupPage.bestDescribe.${value}`) }))}
            />
            {values.best_describe === TICKET_BUYER ? (
              <>
                <p className="tw:text-ink-soft">{t("signupPage.buyerHint")}</p>
                <AuthButton
                  as="a"
                  href={ticketSite}
                  target="_blank"
                  rel="noopener noreferrer"
                  endIcon={<Icon name="export-arrow" />}
                >
                  {t("welcome.buyOrResellTitle")}
                </AuthButton>
              </>
            ) : (
              <>
                <EmailField name="email" label={t("email")} placeholder={t("signupPage.emailPlaceholder")} />
                <BotCheckWidget
                  ref={botCheck}
                  siteKey={appConfig.TURNSTILE_SITE_KEY}
                  script={appConfig.BOT_CHECK_SCRIPT}
                  theme="light"
                  onToken={setBotProtectionToken}
                />
                <AuthSubmit>{t("signupPage.continue")}</AuthSubmit>
                <OtherWaysIn ways={["google", "apple"]} onSignedIn={() => noteProviderSignup(values.best_describe)} />
              </>
            )}
          </>
        )}
      </AuthForm>
    </AuthLayout>
  );
}
