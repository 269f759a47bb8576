/*
 * Builds the team page for a brand, an event or a tour. Three small components read what is open
 * and pass its features to `TeamPage`, which loads people and invitations separately, so that one
 * card can show while the other still waits. Invitations and the promoter link open in dialogs.
 * After an invitation is sent, `InviteDialog` writes it into the cached list at once and has the
 * list read again later, when the server is expected to know it.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useMemo, useState, type ComponentProps } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { refresh } from "@/kernel/cache/refresh";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell, type DashboardSectionShellProps } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { PromoterTeamTabs } from "@/promoters/PromoterTeamTabs";
import { useHasCommission } from "@/promoters/useHasCommission";
import { useInviteToTeam, type TeamInvitationValues } from "../team-invitations";
import { TeamInvitationFormDialog } from "../TeamInvitationFormDialog";
import { useOpenTour } from "../tours/tour-service";
import { InvitationsTable } from "./InvitationsTable";
import { MembersTable } from "./MembersTable";
import { PromoterLink } from "./PromoterLink";
import { withJustInvited } from "./team-rules";
import { invitationsPath, invitationsQuery, type Team } from "../team-service";
import { useTeamMembers } from "../useTeamMembers";
import { useTeamTexts } from "./team-texts";

/** By then the server lists the invitations that it has just been given. */
const LISTED_AFTER_MS = 10_000;

/**
 * The only one of the three to pass `hasBank`, so payment cards and recurring payments are
 * mentioned when somebody is removed from a brand, and not from an event or tour.
 */
export function BrandTeam() {
  const brand = useOpenBrand();
  return (
    <TeamPage
      scope="brand"
      id={brand.id}
      hasWorkspace={brand.flagEnableEventManagement}
      hasCommission={useHasCommission()}
      hasBank={brand.isBankingEnabled}
      contacts={[brand.email, brand.externalSupportEmail, brand.internalSupportEmail]}
    />
  );
}

/**
 * Whether there is a workspace is read from the event's owner, not from the event itself.
 */
export function EventTeam() {
  const { id, owner, confirmationEmailReplyTo } = useOpenEvent();
  return (
    <TeamPage
      scope="event"
      id={id}
      hasWorkspace={owner.flagEnableEventManagement}
      hasCommission={useHasCommission()}
      contacts={[confirmationEmailReplyTo]}
    />
  );
}

/**
 * Passes none of the optional props, so on a tour producers can be assigned only where the rollout
 * flag is on.
 */
export const TourTeam = () => <TeamPage scope="tour" id={useOpenTour().id} />;

/**
 * The frames are declared outside `TeamPage` because a component created while rendering would be
 * a new type each time, and the page inside would lose its state.
 */
const TabbedFrame = (props: DashboardSectionShellProps) => <PromoterTeamTabs tab="team" {...props} />;

function TourFrame(props: DashboardSectionShellProps) {
  const { t } = useTranslation();
  return <DashboardSectionShell title={t("nav:titles.team")} {...props} />;
}

interface TeamPageProps extends Team {
  /** Producers work in an event's workspace, so their role is offered only where there is one. */
  hasWorkspace?: boolean;
  hasCommission?: boolean;
  /** Its people may hold payment cards, or be paid regularly. */
  hasBank?: boolean;
  /** The addresses that the brand or event gives as its own. */
  contacts?: (string | undefined)[];
}

function TeamPage({ scope, id, hasWorkspace, hasCommission, hasBank, contacts }: TeamPageProps) {
  // Stays the same object while scope and id do, for hooks and children that compare it by
  // identity.
  const team = useMemo(() => ({ scope, id }), [scope, id]);
  const { t, say } = useTeamTexts(scope);
  // One state for both dialogs, so they can't be open together.
  const [dialog, setDialog] = useState<"invite" | "link">();
  const close = () => setDialog(undefined);

  // Either is enough: a workspace of the owner's, or the rollout flag. An undefined `hasWorkspace`
  // counts as none.
  const canAssignProducer = !!hasWorkspace || isRolloutFlagOn("eventManagement");
  const { people, members, actsAsOwner, invitation } = useTeamMembers(team, canAssignProducer);
  // With a `staleTime` of 0 a cached list is shown at once but read again whenever the page is
  // mounted.
  const invitations = useQuery({
    ...invitationsQuery(team),
    staleTime: 0,
    // Narrows only what this component gets. The cache keeps all rows, and those are what
    // `InviteDialog` changes.
    select: (rows) => rows.filter(({ type }) => type === "individual"),
  });

  // Without a tenant the members table offers no commission change and the invitation form gets
  // none either.
  const commissionTenant = hasCommission && scope !== "tour" ? { scope, id } : undefined;
  const Frame = scope === "tour" ? TourFrame : TabbedFrame;
  return (
    <Frame
      secondaryActions={[scope !== "tour" && { label: t("invitePromoters"), onClick: () => setDialog("link") }]}
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setDialog("invite")}>
          {say("add")}
        </Button>
      }
    >
      <Card title={say("members")}>
        <LoadState of={people}>
          {() => (
            <MembersTable
              team={team}
              members={members}
              rules={{ actsAsOwner, canAssignProducer }}
              commissionTenant={commissionTenant}
              hasBank={hasBank}
              contacts={contacts}
            />
          )}
        </LoadState>
      </Card>
      <Card title={say("invitations")}>
        <LoadState
          of={invitations}
          empty={<EmptyState title={say("noInvitations")} description={t("noInvitationsHint")} />}
        >
          {(rows) => <InvitationsTable team={team} invitations={rows} />}
        </LoadState>
      </Card>
      {dialog === "invite" && (
        <InviteDialog team={team} {...invitation} commissionTenant={commissionTenant} onClose={close} />
      )}
      <BaseModal isOpen={dialog === "link"} title={say("linkTitle")} onClose={close}>
        <PromoterLink team={team} />
      </BaseModal>
    </Frame>
  );
}

/**
 * `onSubmit` is taken out because the dialog sets its own.
 */
interface InviteDialogProps extends Omit<ComponentProps<typeof TeamInvitationFormDialog>, "onSubmit"> {
  team: Team;
}

/** Invites by a write of its own each time: whoever was taken off the list meanwhile is invited anew. */
function InviteDialog({ team, ...form }: InviteDialogProps) {
  const { t, say } = useTeamTexts(team.scope);
  const cache = useQueryClient();
  const invite = useInviteToTeam(team.scope, team.id, t("invitationSent"));
  // The order matters: a failed `invite` throws, so the cached list stays as it was and the form,
  // still open, can show the error.
  async function send(values: TeamInvitationValues) {
    await invite(values);
    // If the list hasn't been loaded yet, `rows` is undefined and is handed back as such, which
    // leaves the cache without an entry rather than with a partial list.
    cache.setQueryData(invitationsQuery(team).queryKey, (rows) => rows && withJustInvited(rows, values));
    // The timer isn't tied to the dialog, which has usually closed by then; the list is still read
    // again.
    setTimeout(() => void refresh({ path: invitationsPath(team) }), LISTED_AFTER_MS);
  }
  return <TeamInvitationFormDialog title={say("inviteTitle")} {...form} onSubmit={send} />;
}
