import { staffDocuments } from "../../artists/requests/staff-documents.ts";
import { submissions } from "../../events/forms/records.ts";
import { kitLoans, kitMovements } from "../../site/kit.ts";
import { forgetVersions } from "../../workspace/changes.ts";
import { amend, type WorkspaceRow } from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import { forgetFoodNeeds } from "../food-needs.ts";
import { messages } from "../messages/messages.ts";
import { passes, type PassRow } from "../passes.ts";
import { isTypedInFor } from "../passes/sources.ts";
import { nameRef } from "../person-ref.ts";
import { stopShiftsLinks } from "../rota/shifts-link.ts";
import { refOf, type VolunteerRow } from "./programme.ts";
import { applicationOf, note, shiftRequests } from "./records.ts";

/** Their status, shifts and hours stay; whatever tells who they are goes for good. */
export function removeDetails(world: World, row: VolunteerRow, user: UserRow): void {
  /** Nor does what the record has been tell it. */
  function change<Row extends WorkspaceRow>(kind: string, record: Row, values: NoInfer<Partial<Row>>): void {
    amend(world, kind, record, values, user);
    forgetVersions(world, kind, record);
  }
  const person = refOf(row);
  const { eventId, full_name, email } = row;
  const name = `Volunteer ${row.id}`;
  stopShiftsLinks(world, person);
  const gone = {
    redacted: true,
    experience: "",
    how_heard: "",
    answers: {},
    moreAnswers: [],
    guardian: null,
    reading: null,
  };
  Object.assign(applicationOf(world, row.id), gone);
  const answers = submissions(world).all(({ record }) => record === `volunteer/${row.id}`);
  for (const { id } of answers) submissions(world).remove(id);
  const keys = [`volunteer/${row.id}`, ...answers.map(({ id }) => `form/${id}`)];
  for (const recipient of messages(world)
    .all()
    .flatMap(({ recipients }) => recipients))
    if (keys.includes(recipient.key)) recipient.name = name;
  for (const document of staffDocuments(world).all(({ person_ref }) => person_ref === nameRef(person))) {
    staffDocuments(world).remove(document.id);
    forgetVersions(world, "staff_document", document);
  }
  forgetFoodNeeds(world, person, user);

  const isTheirs = (pass: PassRow) => pass.person_kind === person.person_kind && pass.person_id === person.person_id;
  const isTypedIn = isTypedInFor({ eventId, name: full_name, email });
  for (const pass of passes(world).all((each) => isTypedIn(each) || isTheirs(each))) {
    forgetFoodNeeds(world, { person_kind: "pass", person_id: Number(pass.id) }, user);
    change("pass", pass, { person_name: name, email: null, phone: null, photo_url: null, vehicle_plate: null });
  }
  const loans = kitLoans(world).all(
    ({ holder_kind, holder_id }) => holder_kind === person.person_kind && holder_id === person.person_id,
  );
  for (const loan of loans) change("kit_loan", loan, { holder_name: name });
  const lent = new Set(loans.map(({ item_id }) => item_id));
  for (const movement of kitMovements(world).all((each) => lent.has(each.item_id) && each.holder_name === full_name))
    change("kit_movement", movement, { holder_name: name });
  for (const request of shiftRequests(world).all(({ volunteer_id }) => volunteer_id === person.person_id))
    change("shift_request", request, { note: null });
  change("volunteer", row, {
    full_name: name,
    email: null,
    phone: null,
    tshirt_size: null,
    dietary_restrictions: null,
    emergency_contact_name: null,
    emergency_contact_phone: null,
  });
  note(world, row.id, "details_removed", user);
}
