/*
 * Shows the invitation link through which promoters join a team, with buttons to copy it, replace
 * it and switch it off or on. `PromoterLink` deals with loading and with a team that has no link,
 * so `LinkControls` can count on having one. Both writes refresh the team's invitations, after
 * which the new token or status arrives through the `link` prop; no copy of either is kept here.
 */
import { useQuery } from "@tanstack/react-query";
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { ClipboardText } from "@/kit/actions/ClipboardText";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { invitationsPath, promoterLinkQuery, regenerateLink, toggleLink } from "../team-service";
import type { Invitation, Team } from "../team-service";
import { useTeamTexts } from "./team-texts";

/** The team's link for promoters: to copy, to replace, and to switch off and on. */
export function PromoterLink({ team }: { team: Team }) {
  const { t } = useTeamTexts(team.scope);
  return (
    <LoadState of={useQuery(promoterLinkQuery(team))} loading={<LoadingPanel rows={2} />}>
      {(link) => (link ? <LinkControls team={team} link={link} /> : <Callout iconName="info">{t("noLink")}</Callout>)}
    </LoadState>
  );
}

function LinkControls({ team, link }: { team: Team; link: Invitation }) {
  const { t, say } = useTeamTexts(team.scope);
  const { t: common } = useTranslation();
  const id = useId();
  const refreshes = { path: invitationsPath(team) };
  // Asks first, because the old link stops working once a new one is made, also for those who have
  // already been sent it.
  const regenerate = useWrite({
    write: regenerateLink,
    refreshes,
    success: t("linkRegenerated"),
    confirm: {
      title: t("areYouSure"),
      message: t("regenerateLinkWarning"),
      confirmLabel: t("regenerate"),
      tone: "danger",
    },
  });
  // Has no `confirm`, as switching the link off can be undone with the same button.
  const toggle = useWrite({
    write: toggleLink,
    refreshes,
    // On a brand's team the text is the write's own answer, or a general one if that is empty. For
    // an event or tour this gives undefined, and the callout and the button's label show the new
    // state.
    success: (message) => (team.scope === "brand" ? message || t("operationSuccess") : undefined),
  });
  // Any status other than "disabled" counts as on.
  const isOff = link.status === "disabled";
  // `URLSearchParams` escapes the token, so one like `a+b` travels as `a%2Bb` and is read back
  // whole.
  const address = shareableAddressOf(`/invitation?${new URLSearchParams({ token: link.token })}`);

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <FormControl label={say("linkLabel")} htmlFor={id}>
        <Input id={id} readOnly disabled={isOff} value={address} onFocus={({ target }) => target.select()} />
      </FormControl>
      {isOff && <Callout iconName="warning">{t("linkIsOff")}</Callout>}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {!isOff && (
          <ClipboardText text={address} onCopySuccess={() => notifySuccess(t("linkCopied"))}>
            <Button variant="tertiary">{common("copyLink")}</Button>
          </ClipboardText>
        )}
        <Button variant="tertiary" data-confirms disabled={toggle.isPending} onClick={() => regenerate.start(link)}>
          {t("regenerate")}
        </Button>
        <Button variant="tertiary" data-confirms isLoading={toggle.isPending} onClick={() => toggle.start(link)}>
          {t(isOff ? "enable" : "deactivate")}
        </Button>
      </div>
      {regenerate.dialog}
    </div>
  );
}
