/*
 * Collects e-mail addresses, each with a role, and submits them as invitation rows. Text in the
 * entry box is turned into rows on Enter, on space, by the button or on leaving the box, and
 * whatever addInvitations hands back as rest stays in the box. The entry and the list share one
 * form: the first writes typed and invitations, the second sets roles and removes rows.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { isComposingKey } from "@/kit/browser/composing";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { useField, useForm } from "@/kit/form/useForm";
import { SelectField } from "@/kit/form/fields";
import { brandCreationTeamWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AuthForm, AuthSubmit } from "../AuthForm";
import type { TeamInvitationRow } from "./signup";
import { addInvitations, invitedRoles, validateInvitations } from "./team-invitations";

interface Values {
  /** Addresses that have no row yet. */
  typed: string;
  invitations: TeamInvitationRow[];
}

const { anchors } = brandCreationTeamWalkthrough;
/**
 * Kept outside the component so that renders share one initial object.
 */
const empty: Values = { typed: "", invitations: [] };

export function InviteTeamForm({ onSubmit }: { onSubmit: (rows: TeamInvitationRow[]) => Promise<void> }) {
  const { t } = useTranslation("auth");
  useWalkthrough(brandCreationTeamWalkthrough);
  // Text left in the box stops the submit by itself, so an address that never became a row isn't
  // silently left out. The rows are checked only once the box is empty.
  return (
    <AuthForm
      initialValues={empty}
      validate={({ typed, invitations }) =>
        typed.trim()
          ? { typed: t("inviteTeam.validation.invalid") }
          : { invitations: validateInvitations(invitations, t) }
      }
      onSubmit={({ invitations }) => onSubmit(invitations)}
    >
      <AddressEntry />
      <InvitationRows />
      <AuthSubmit data-walkthrough={anchors.submit}>{t("inviteTeam.sendInvite")}</AuthSubmit>
    </AuthForm>
  );
}

function AddressEntry() {
  const { t } = useTranslation("auth");
  const { values, patch } = useForm<Values>();
  // Errors of the list as a whole are shown at the entry box, because the list draws nothing while
  // it has no rows.
  const { error: noRows } = useField("invitations");
  // Kept apart from the form's own errors, so a refusal shows as soon as adding fails, without a
  // submit.
  const [isRefused, setIsRefused] = useState(false);

  // An empty rest clears both the box and the refusal. Any other rest stays in the box to be
  // corrected, next to the rows that were accepted.
  function add(): void {
    const { rows, rest } = addInvitations(values.invitations, values.typed);
    setIsRefused(!!rest);
    // One patch changes both, so an address moves from the box to the list in a single step.
    patch({ typed: rest, invitations: rows });
  }

  // With text in the box this control stands for the typed field, and with an empty box for
  // invitations, both in its field name and in the error it shows.
  return (
    <FormControl
      data-field-name={values.typed ? "typed" : "invitations"}
      data-walkthrough={anchors.emails}
      htmlFor="typed"
      label={t("inviteTeam.emailAddressesLabel")}
      hint={t("inviteTeam.addEmailsTooltip")}
      error={values.typed ? isRefused && t("inviteTeam.validation.invalid") : noRows}
    >
      <div className="tw:flex tw:gap-2">
        <Input
          id="typed"
          inputMode="email"
          autoComplete="off"
          autoCapitalize="none"
          placeholder={t("inviteTeam.addAnEmail")}
          value={values.typed}
          onChange={(event) => {
            // Typing again withdraws the refusal until the next attempt to add.
            setIsRefused(false);
            patch({ typed: event.target.value });
          }}
          onKeyDown={(event) => {
            // Space ends an address just as Enter does. A key that belongs to an input method's
            // composition is let through, or half-composed text would be added.
            if (!["Enter", " "].includes(event.key) || isComposingKey(event)) return;
            // Keeps Enter from submitting the whole form and the space from landing in the box.
            event.preventDefault();
            add();
          }}
          onBlur={add}
        />
        <Button variant="tertiary" className="tw:shrink-0" onClick={add}>
          {t("inviteTeam.addEmails")}
        </Button>
      </div>
    </FormControl>
  );
}

function InvitationRows() {
  const { t } = useTranslation("auth");
  const { values, patch } = useForm<Values>();
  const roles = Object.entries(invitedRoles).map(([value, label]) => ({ value, label: t(label) }));
  // toSpliced returns a copy, so the array held by the form is not changed in place.
  const remove = (index: number) => patch({ invitations: values.invitations.toSpliced(index, 1) });
  if (!values.invitations.length) return null;
  // Rows are keyed by e-mail, so an address may stand in the list only once. Roles are bound by
  // position: when row 0 is removed, the old row 1 becomes invitations.0 and its role moves with
  // it.
  return (
    <ul className="tw:divide-y tw:divide-line tw:rounded-control tw:border tw:border-line">
      {values.invitations.map(({ email }, index) => (
        <li
          key={email}
          className="tw:grid tw:grid-cols-[1fr_auto] tw:items-start tw:gap-2 tw:p-2 tw:pl-3 tw:md:grid-cols-[1fr_240px_auto]"
        >
          <span title={email} className="tw:truncate tw:leading-9 tw:max-md:col-span-2">
            {email}
          </span>
          <SelectField
            wrapLabels
            name={`invitations.${index}.role`}
            ariaLabel={t("inviteTeam.roleOf", { email })}
            placeholder={t("inviteTeam.selectAnOption")}
            options={roles}
          />
          <Button
            variant="ghost"
            size="icon"
            aria-label={t("common:removeItem", { item: email })}
            onClick={() => remove(index)}
          >
            <Icon name="cross" />
          </Button>
        </li>
      ))}
    </ul>
  );
}
