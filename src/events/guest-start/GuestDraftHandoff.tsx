/*
 * Moves a guest draft into one of the user's brands and then redirects to the wizard. A single
 * brand is claimed without a click, several are offered as buttons, and with none there is a link
 * to create one. Either way the claim runs through the same write, whose success stores the path
 * that the next render redirects to.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, Navigate } from "react-router";
import { AuthLayout } from "@/auth/AuthLayout";
import { claimGuestDraftIntoBrand, continueClaimedDraftPath, type GuestDraft } from "@/auth/guest-draft-service";
import { guestDraftKeys } from "@/auth/usePendingGuestDraft";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { useWizardBrands } from "../wizard/basics/useWizardBrands";

/** Takes a signed-in user's draft into their brand, asking which where they have several, and on to the wizard. */
export function GuestDraftHandoff({ draft }: { draft: GuestDraft | null }) {
  const { t } = useTranslation("events");
  const { brands, hasNone, isError, isFetched, refetch } = useWizardBrands("", !!draft);
  const [wizardPath, setWizardPath] = useState<string>();
  const claim = useWrite({
    write: claimGuestDraftIntoBrand,
    refreshes: { queryKey: guestDraftKeys.all },
    failure: t("guestStart.handoff.failed"),
    onSuccess: (claimed) => setWizardPath(continueClaimedDraftPath(claimed)),
  });
  // Stays undefined with no draft, no brands or several, so the automatic claim starts only when
  // there is nothing to choose.
  const onlyBrandId = draft && brands.length === 1 ? brands[0]?.id : undefined;
  // Keeps `claim.start` out of the effect's dependencies. Otherwise a new function from a later
  // render could start the claim again.
  const start = useEffectEvent(claim.start);
  // `void` makes the effect return undefined, since React would take another result for a cleanup
  // function. After a failed claim the same ID doesn't run this again, and the brand's button
  // remains for another try.
  useEffect(() => void (onlyBrandId && start(onlyBrandId)), [onlyBrandId]);

  // The claimed path comes first, so it still decides where to go if the refresh after the claim
  // leaves no draft.
  if (wizardPath || !draft) return <Navigate to={wizardPath ?? "/events/new"} replace />;
  return (
    <AuthLayout
      title={draft.displayName || t("wizard.untitledEvent")}
      subtitle={t(hasNone ? "guestStart.handoff.needsBrand" : "guestStart.handoff.whichBrand")}
    >
      {!isFetched && <LoadingBar size="sm" />}
      {isError && <RetryPanel onRetry={() => void refetch()} />}
      {brands.map(({ id, displayName }) => (
        <Button
          key={id}
          variant="tertiary"
          className="tw:w-full"
          data-confirms
          disabled={claim.isPending}
          isLoading={claim.pendingInput === id}
          onClick={() => claim.start(id)}
        >
          {displayName}
        </Button>
      ))}
      {hasNone && (
        <Button as={Link} to="/brands/new" className="tw:w-full">
          {t("newEvent.createBrand")}
        </Button>
      )}
    </AuthLayout>
  );
}
