/*
 * Draws the dialog for one person of an organisation, who is either added to a group or changed,
 * depending on whether a person was handed in. The values run from the person through valuesOf
 * into FormDialog as plain strings, and back through written, which trims them and turns blanks
 * into null. A new person is sent whole, an existing one with the changed fields alone. The same
 * organisation link that the actions work on is queried afresh by readAgain, which gives the form
 * the person as they stand now.
 */
import { useState } from "react";
import { newRequestKey } from "@/kernel/api/request-key";
import { queryClient } from "@/kernel/cache/query-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { useOrganisationLabels } from "@/people/useOrganisationLabels";
import { organisationLinkQuery, sectionIn } from "./organisation-link";
import { PeopleData, type NewPerson, type PeopleGroup, type Person } from "./people";
import { useOrganisationPeopleActions } from "./useOrganisationPeopleActions";

interface PersonFormProps {
  /** Leave it out where the dialog is drawn only while it is open. */
  isOpen?: boolean;
  token: string;
  group: PeopleGroup;
  /** Without one, somebody new is added. */
  person?: Person;
  onClose: () => void;
}

/** What was left empty isn't known. */
const written = <Details extends Partial<NewPerson>>(details: Details) =>
  Object.fromEntries(Object.entries(details).map(([name, text]) => [name, text?.trim() || null])) as Details;

/**
 * Text fields need strings, so null and undefined both become an empty one. With no person at all
 * the default parameter gives four blanks, which is how the form for somebody new starts.
 */
const valuesOf = ({ personName, role, email, vehiclePlate }: Partial<Person> = {}) => ({
  personName: personName ?? "",
  role: role ?? "",
  email: email ?? "",
  vehiclePlate: vehiclePlate ?? "",
});

/**
 * A staleTime of 0 makes fetchQuery ask again even when the link's page is cached. The people of
 * the groups are laid in one list and searched by id, so somebody who has moved to another group
 * is still found. The answer is undefined when the link isn't active, the section is absent or the
 * person is gone.
 */
async function readAgain(token: string, { id }: Person) {
  const view = await queryClient.fetchQuery({ ...organisationLinkQuery(token), staleTime: 0 });
  const groups = view.state === "active" ? sectionIn(view.page, "people", PeopleData)?.groups : [];
  const person = groups?.flatMap(({ people }) => people).find((each) => each.id === id);
  return person && valuesOf(person);
}

export function PersonForm({ token, group, person, onClose }: PersonFormProps) {
  const { t } = useOrganisationLabels();
  const { addPeople, updatePerson } = useOrganisationPeopleActions(token);
  // The initialiser is passed, not called, so one key is made per mounted form and stays the same
  // however often it is drawn or submitted.
  const [requestKey] = useState(newRequestKey);
  return (
    <FormDialog
      title={t(person ? "page.people.edit" : "page.people.add")}
      submitLabel={person ? undefined : t("page.people.add")}
      draftPlace={person ? `person/${person.id}` : `new-person/${group.groupId}`}
      // Whoever corrects somebody after a lost answer still adds one person.
      initialValues={{ ...valuesOf(person), requestKey }}
      now={person && (() => readAgain(token, person))}
      onClose={onClose}
      onSubmit={async (values, { changes }) => {
        // Somebody else with the link may just have changed the rest.
        if (person) return updatePerson({ person, input: written(changes) });
        // One person goes in, so the first item of the answer is the one that counts: anything
        // truthy there means a refusal.
        const [refused] = await addPeople(group, [written(values)]);
        // Why is told already; the form stays as it is.
        if (refused) throw new DOMException("Nobody was added.", "AbortError");
      }}
    >
      {({ values }) => (
        <>
          <TextField
            name="personName"
            label={t("page.people.name")}
            hint={person && values.personName.trim() !== person.personName && t("page.people.newNameHint")}
            required
            isFirst
            maxLength={100}
          />
          <TextField name="role" label={t("page.people.role")} maxLength={100} />
          <TextField
            name="email"
            type="email"
            label={t("page.people.email")}
            check={(address) => !!address.trim() && !isValidEmail(address.trim()) && t("form.emailInvalid")}
          />
          <TextField
            name="vehiclePlate"
            label={t("page.people.plate")}
            hint={t("page.people.plateHint")}
            maxLength={20}
          />
        </>
      )}
    </FormDialog>
  );
}
