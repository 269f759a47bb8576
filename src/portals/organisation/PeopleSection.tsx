import { Card } from "@/kit/layout/Card";
import type { PeopleData } from "./people";
import type { OrganisationSectionProps } from "./sections";

/** Whom the organisation brings. */
export function PeopleSection({ data }: OrganisationSectionProps<PeopleData>) {
  return data.groups.map(({ groupId, name, people }) => (
    <Card key={groupId} title={name}>
      <ul>
        {people.map((person) => (
          <li key={person.id}>{person.personName}</li>
        ))}
      </ul>
    </Card>
  ));
}
