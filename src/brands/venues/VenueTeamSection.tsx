/*
 * Shows who manages a venue and which invitations are still pending, and lets the user invite,
 * resend and cancel. The roster and the invitations are two separate paged lists; the three writes
 * share one hook that reads both again and turns refusals into texts. Row parts and the dialog
 * receive the loaded invitations from the section, so what they show follows those lists.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { id, moment, oneOf, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { refresh } from "@/kernel/cache/refresh";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite, type WriteOptions } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { FieldRow } from "@/kit/form/Field";
import { RadioField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { PersonCell } from "@/kit/table/PersonCell";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { isValidEmail } from "@/kit/values/email-address";
import { venuePageDetailWalkthrough } from "@/kit/walkthrough/definitions/brands";

/**
 * The role values are also used to look up texts such as role.admin, and the invitation dialog
 * lists them again. A further role has to be added in each of these places.
 */
const Member = record({ id, email: text, name: text, role: oneOf("admin", "owner") });
const Invitation = record({ ...Member.fields, sentAt: moment });
/**
 * The same name stands for the schema as a value and for its inferred shape as a type, so the two
 * can't drift apart.
 */
type Invitation = Infer<typeof Invitation>;

/**
 * The venue id arrives already encoded from the screen and goes in unchanged. These paths serve
 * the queries as well as the refresh after a write, so both must be built here to keep matching.
 */
const rosterPath = (venueId: string) => `venues/${venueId}/roster`;
const invitationsPath = (venueId: string) => `venues/${venueId}/invitations`;

const ROW = "tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-4 tw:gap-y-2 tw:py-2.5";
/**
 * Translation keys for the failures that have their own message; any other status gets the generic
 * one.
 */
const REFUSALS: Record<number, string> = { 403: "notYours", 429: "errors.sendLimit" };

const useTeamTexts = () => useTranslation("venuePages", { keyPrefix: "team" }).t;

/** A refusal often means that the invitation was taken up meanwhile, so both lists are read again after one too. */
function useTeamWrite<Input>(venueId: string, { write, ...options }: WriteOptions<Input, unknown>) {
  const t = useTeamTexts();
  const lists = { path: [rosterPath(venueId), invitationsPath(venueId)] };
  // The caller's options come first, so the write, refreshes and failure given below take
  // precedence over them.
  return useWrite<Input>({
    ...options,
    write: (input, attempt) =>
      write(input, attempt).catch((failure: unknown) => {
        // Not awaited, so the error message doesn't have to wait for the lists.
        void refresh(lists);
        // Thrown again so that useWrite still treats the attempt as failed; without this a refusal
        // would be reported as a success.
        throw failure;
      }),
    refreshes: lists,
    // A status of 429 gives the send limit text and 500 the generic one. A failure without a
    // status becomes 0, which isn't in the table and so ends up generic too.
    failure: (failure) => t(REFUSALS[failureStatus(failure) ?? 0] ?? "errors.generic"),
  });
}

export function VenueTeamSection({ venueId }: { venueId: string }) {
  const t = useTeamTexts();
  const [isInviting, setInviting] = useState(false);
  // The roster has no button for further pages. It asks for 100 members at once and shows a note
  // if there are more.
  const roster = useShowMore(pagedQuery({ path: rosterPath(venueId), of: Member, paging: "offset" }), {
    pageSize: 100,
  });
  const invitations = useShowMore(pagedQuery({ path: invitationsPath(venueId), of: Invitation, paging: "offset" }));
  // The roster's error takes precedence, and the invitations' error is looked at only if the
  // roster has none. A refusal replaces the whole content with a notice and takes the invite
  // button away, even if older rows are at hand.
  const isRefused = failureStatus(roster.error ?? invitations.error) === 403;
  // Rows from an earlier read stay visible when a later one fails, so the user is told that they
  // may be out of date.
  const isStale = [roster, invitations].some(({ data, isError }) => data && isError);
  const inviteButton = (label: string) => (
    <Button variant="tertiary" startIcon={<Icon name="plus" />} onClick={() => setInviting(true)}>
      {label}
    </Button>
  );

  // The empty state appears only if no invitation is loaded either; with one pending, the
  // invitation list below speaks for itself. That list waits for the roster, and its null for
  // empty means that no heading is drawn over nothing.
  return (
    <Card
      icon="team"
      title={t("title")}
      subtitle={t("intro")}
      rightAction={!isRefused && inviteButton(t("inviteAction"))}
      data-walkthrough={venuePageDetailWalkthrough.anchors.team}
    >
      {isRefused ? (
        <Callout iconName="info">{t("notYours")}</Callout>
      ) : (
        <div className="tw:flex tw:flex-col tw:gap-3">
          {isStale && <Callout iconName="warning">{t("refreshFailed")}</Callout>}
          <LoadState
            of={roster}
            failedTitle={t("loadFailed")}
            empty={
              !invitations.data?.length && (
                <EmptyState
                  title={t("empty.title")}
                  description={t("empty.message")}
                  actions={inviteButton(t("empty.action"))}
                />
              )
            }
          >
            {(members) => (
              <RecordList aria-label={t("title")}>
                {members.map(({ id: key, name, email, role }) => (
                  <li key={key} className={ROW}>
                    <PersonCell variant="condensed" name={name || email} email={name && email} />
                    <Badge variant="silver" text={t(`role.${role}`)} />
                  </li>
                ))}
              </RecordList>
            )}
          </LoadState>
          {!!roster.data?.length && <p className="tw:text-sm tw:text-ink-soft">{t("removal")}</p>}
          {roster.hasMore && <p className="tw:text-sm tw:text-ink-soft">{t("capped")}</p>}
          {roster.data && (
            <LoadState of={invitations} failedTitle={t("loadFailed")} loading={false} empty={null}>
              {(rows) => <PendingInvitations venueId={venueId} invitations={rows} />}
            </LoadState>
          )}
          <ShowMoreButton of={invitations} label={t("pending.showMore")} />
        </div>
      )}
      {isInviting && (
        <InviteDialog venueId={venueId} invitations={invitations.data ?? []} onClose={() => setInviting(false)} />
      )}
    </Card>
  );
}

interface InvitationsProps {
  venueId: string;
  invitations: Invitation[];
}

function PendingInvitations({ venueId, invitations }: InvitationsProps) {
  const t = useTeamTexts();
  const format = useFormat();
  // Invitation 12 of venue 7 is found at venues/7/invitations/12, and resending posts to the same
  // path with /resend at the end.
  const pathOf = (invitation: Invitation) => `${invitationsPath(venueId)}/${invitation.id}`;
  const resend = useTeamWrite<Invitation>(venueId, {
    isLetter: true,
    write: (invitation, attempt) => apiClient.post(`${pathOf(invitation)}/resend`, undefined, attempt),
    success: (_, { email }) => t("pending.resent", { email }),
  });
  const revoke = useTeamWrite<Invitation>(venueId, {
    write: (invitation) => apiClient.delete(pathOf(invitation)),
    success: t("pending.cancelled"),
    // Asked before the invitation is cancelled. The question becomes visible only because
    // revoke.dialog is drawn at the end of this component.
    confirm: ({ email }) => ({
      title: t("pending.cancelTitle"),
      message: t("pending.cancelConfirm", { email }),
      confirmLabel: t("pending.cancel"),
      cancelLabel: t("pending.keepIt"),
      tone: "danger",
    }),
  });

  // The spinner is matched by id, so just the row being resent shows it and the others keep their
  // normal look.
  return (
    <Part title={t("pending.title")}>
      <p className="tw:text-sm tw:text-ink-soft">{t("pending.intro")}</p>
      <RecordList>
        {invitations.map((invitation) => (
          <RecordRow
            key={invitation.id}
            title={invitation.email}
            notes={[t(`role.${invitation.role}`), t("pending.sent", { when: format.moment(invitation.sentAt) })]}
          >
            <Button
              variant="tertiary"
              size="sm"
              isLoading={resend.pendingInput?.id === invitation.id}
              data-confirms
              onClick={() => resend.start(invitation)}
            >
              {t("pending.resend")}
            </Button>
            <Button variant="ghost" size="sm" onClick={() => revoke.start(invitation)}>
              {t("pending.cancel")}
            </Button>
          </RecordRow>
        ))}
      </RecordList>
      {revoke.dialog}
    </Part>
  );
}

/**
 * The starting values also define the input type of the write. The less far-reaching choice isn't
 * inferred from anything: admin is simply preselected.
 */
const NEW_INVITATION = { email: "", role: "admin", firstName: "", lastName: "" };

function InviteDialog({ venueId, invitations, onClose }: InvitationsProps & { onClose: () => void }) {
  const t = useTeamTexts();
  const invite = useTeamWrite<typeof NEW_INVITATION>(venueId, {
    isLetter: true,
    // The form values are sent as the attributes without any mapping, so renaming a field changes
    // the request.
    write: (attributes, attempt) => apiClient.post(invitationsPath(venueId), { data: { attributes } }, attempt),
    success: (_, { email }) => t("invite.sent", { email }),
  });
  // Label and help text are found through the value, for example role.owner and role.ownerHelp.
  const roles = ["admin", "owner"].map((value) => ({
    value,
    label: t(`role.${value}`),
    description: t(`role.${value}Help`),
  }));

  return (
    <FormDialog
      title={t("invite.title")}
      submitLabel={t("invite.send")}
      cancelLabel={t("invite.cancel")}
      initialValues={NEW_INVITATION}
      onSubmit={invite}
      onClose={onClose}
    >
      {({ values: { email, role }, isSubmitting }) => {
        // Compared without regard to case, so a different spelling of the same address is still
        // found. Only the invitations loaded so far are searched, and a match informs the user
        // without blocking the form.
        const waiting = invitations.find((each) => each.email.toLowerCase() === email.toLowerCase());
        // The notice is hidden during submission, because the refreshed list may by then contain
        // the very invitation being sent. Its text depends on whether the chosen role equals the
        // one already waiting.
        return (
          <>
            <TextField
              name="email"
              inputMode="email"
              label={t("invite.emailLabel")}
              placeholder={t("invite.emailPlaceholder")}
              clean={(typed) => typed.trim()}
              required={t("invite.emailInvalid")}
              check={(typed) => !isValidEmail(typed) && t("invite.emailInvalid")}
              isFirst
            />
            {waiting && !isSubmitting && (
              <Callout role="alert" iconName="info">
                {t(waiting.role === role ? "invite.alreadyWaiting" : "invite.alreadyWaitingNewRole", { email })}
              </Callout>
            )}
            <RadioField name="role" label={t("invite.roleLabel")} options={roles} />
            <FieldRow>
              <TextField name="firstName" label={t("invite.firstNameLabel")} />
              <TextField name="lastName" label={t("invite.lastNameLabel")} />
            </FieldRow>
          </>
        );
      }}
    </FormDialog>
  );
}
