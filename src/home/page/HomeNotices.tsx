/*
 * Gathers the notices of the home page, each shown under its own condition, and offers the mobile
 * app to phone users. The conditions are checked outside the lazy parts, so a part isn't rendered
 * before there is something for it to show. Each lazy part has its own `Suspense`, so one that is
 * still loading doesn't hold back its neighbours.
 */
import { Suspense } from "react";
import { useTranslation } from "react-i18next";
import { usePendingGuestDraft } from "@/auth/usePendingGuestDraft";
import { canOfferMobileApp, detectPhonePlatform } from "@/kernel/device";
import { StoreBadges } from "@/kernel/frame/get-app/StoreBadges";
import { Callout } from "@/kit/status/Callout";
import { lazyPart } from "@/kit/lazy-part";
import { usePendingInvitations } from "../invitations/pending-invitations";
import { useStoredSwitch } from "@/events/list-memory";
import { PersonalisedWelcomeCard, usePersonalisedWelcome } from "../welcome/usePersonalisedWelcome";
import { useWelcomeBack } from "../welcome/welcome-back";

// On most days none of these has anything to say.
const GuestDraftHomePrompt = lazyPart(async () => (await import("./GuestDraftHomePrompt")).GuestDraftHomePrompt);
const YourInvitations = lazyPart(async () => (await import("../invitations/YourInvitations")).YourInvitations);
const WelcomeBackBanner = lazyPart(async () => (await import("../welcome/WelcomeBackBanner")).WelcomeBackBanner);

/** What waits for the user. Each block hides itself when it has nothing to show, or can't be loaded. */
export function HomeNotices() {
  const { data: draft } = usePendingGuestDraft(true);
  // The default covers the time before the answer and a failed request: both look like no
  // invitations.
  const { data: invitations = [] } = usePendingInvitations();
  const { activeBrand } = useWelcomeBack();
  // The card needs two things: the component itself must exist, and the hook must ask for the
  // welcome or for its pending state.
  const welcome = usePersonalisedWelcome();
  return (
    <>
      <Suspense>{draft && <GuestDraftHomePrompt name={draft.displayName} />}</Suspense>
      <Suspense>{activeBrand && <WelcomeBackBanner brand={activeBrand} />}</Suspense>
      <Suspense>{invitations.length > 0 && <YourInvitations invitations={invitations} />}</Suspense>
      {PersonalisedWelcomeCard && (welcome.showWelcome || welcome.showPending) && (
        <PersonalisedWelcomeCard {...welcome} />
      )}
    </>
  );
}

export function GetTheAppTip() {
  // The stored switch remembers that the tip was dismissed.
  const [isHidden, setHidden] = useStoredSwitch("GetTheAppTipDismissed");
  const platform = detectPhonePlatform();
  // One failed condition is enough to show nothing. Past this line `platform` is known to be a
  // phone's, as `AppTip` requires.
  if (isHidden || !platform || !canOfferMobileApp()) return null;
  return (
    <Suspense>
      <AppTip platform={platform} onHide={() => setHidden(true)} />
    </Suspense>
  );
}

/**
 * Dismissing the callout runs `onHide`, which sets the switch and so takes the whole tip away.
 */
function AppTip({ platform, onHide }: { platform: "ios" | "android"; onHide: () => void }) {
  const { t } = useTranslation("getTheApp");
  return (
    <Callout iconName="devices" dismissLabel={t("hideTip")} onDismiss={onHide}>
      <p>
        <strong className="tw:font-semibold">{t("homePromptTitle")}</strong> {t("intro")}
      </p>
      <StoreBadges platform={platform} />
    </Callout>
  );
}
