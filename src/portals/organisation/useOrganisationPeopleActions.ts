/*
 * Gives an organisation's page its writes for people: reading a pasted list, adding, changing and
 * removing somebody, and their photos. Adding has two ways in: `add`, which returns those who are
 * still to be dealt with, and the undo of a removal, which calls the action directly. Both end in
 * the same messages, told apart by `isUndo`.
 */
import { linkClient } from "@/kernel/api/api-client";
import { id, list, readAnswer, record, text } from "@/kernel/api/record";
import { newRequestKey } from "@/kernel/api/request-key";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { useOrganisationLabels } from "@/people/useOrganisationLabels";
import { toServerBody } from "@/workspace/collection";
import { useLinkAction } from "../useLinkAction";
import { organisationLinkPath, organisationLinkQuery } from "./organisation-link";
import { NewPerson, type PeopleGroup, type Person } from "./people";

/** Sent again with the same key, somebody is added once. */
export type SentPerson = NewPerson & { requestKey: string };

interface NewPeople {
  groupId: string;
  people: SentPerson[];
  /** Puts back the one who was just removed, and whose pass was cancelled. */
  isUndo?: boolean;
}

/**
 * One answer can hold both: some people added and others refused.
 */
const PeopleAdded = record({
  added: list(record({ id, personName: text })),
  refused: list(record({ error: text })),
});

export function useOrganisationPeopleActions(token: string) {
  const { t, errorMessage: failure } = useOrganisationLabels();
  const link = organisationLinkQuery(token);
  const path = `${organisationLinkPath(token)}/people`;
  const shared = { link, failure };

  const addPeople = useLinkAction({
    ...shared,
    write: async ({ groupId, people }: NewPeople, attempt) =>
      readAnswer(
        PeopleAdded,
        await linkClient.post(path, { group_id: Number(groupId), people: people.map(toServerBody) }, attempt),
      ),
    // Says nothing when nobody was added; `onSuccess` then speaks for those refused.
    success(answer, { isUndo }) {
      const [first] = answer?.added ?? [];
      if (!first) return undefined;
      return isUndo
        ? t("page.person.restored", { name: first.personName })
        : t("page.list.added", { count: answer!.added.length });
    },
    // Runs for refusals inside an answer that itself succeeded. The reason named is that of the
    // first, while the count covers all: with 3 refused, the message says 3 and gives one reason.
    onSuccess(answer, { isUndo }) {
      const [first] = answer?.refused ?? [];
      if (!first) return;
      const reason = t([`errors.${first.error}`, "errors.generic"]);
      if (isUndo) showToast(reason, "error");
      else showToast(t("page.list.notAdded", { count: answer!.refused.length, reason }), "warning");
    },
  });

  /** Gives those who weren't added. */
  async function add<Each extends SentPerson>({ groupId }: PeopleGroup, people: Each[]): Promise<Each[]> {
    // Without an answer nobody counts as added, so everyone is returned and can be sent again.
    const answer = await addPeople({ groupId, people });
    const added = answer?.added.map(({ personName }) => personName) ?? [];
    return people.filter(({ personName }) => {
      // Each added name is used up by one person. With A, A and B sent and A and B added, the
      // first A and B drop out and the second A is returned; a plain `includes` would lose that
      // one.
      const place = added.indexOf(personName);
      if (place >= 0) added.splice(place, 1);
      return place < 0;
    });
  }

  return {
    readList: useWrite({
      failure,
      unclear: t("common:failures.unreachable"),
      write: async (written: string) =>
        readAnswer(record({ people: list(NewPerson) }), await linkClient.post(`${path}/read`, { text: written }))
          .people,
    }),
    addPeople: add,
    isAdding: addPeople.isPending,
    updatePerson: useLinkAction({
      ...shared,
      write: ({ person, input }: { person: Person; input: Partial<NewPerson> }, attempt) =>
        linkClient.patch(`${path}/${person.id}`, toServerBody(input), attempt),
      // The input holds changed fields only, so without a new name the old one is used.
      success: (_, { person, input }) => t("page.person.saved", { name: input.personName ?? person.personName }),
    }),
    removePerson: useLinkAction({
      ...shared,
      // The group isn't sent. It is asked for so that an undo knows where to put the person back.
      write: ({ person }: { person: Person; group: PeopleGroup }, attempt) =>
        linkClient.delete(`${path}/${person.id}`, attempt),
      confirm: ({ person: { personName: name } }) => ({
        title: t("page.person.removeTitle", { name }),
        message: t("page.person.removeBody"),
        confirmLabel: t("page.person.remove"),
        tone: "danger",
      }),
      onSuccess(_, { person, group }) {
        const { personName, email, role, vehiclePlate } = person;
        // The id stays behind, as an undo adds the person anew. The key is made once, here, and
        // not inside `undo`, so pressing it twice sends the same key.
        const again = { personName, email, role, vehiclePlate, requestKey: newRequestKey() };
        const undo = () => void addPeople({ groupId: group.groupId, people: [again], isUndo: true });
        showToast(t("page.person.removed", { name: personName }), "success", {
          action: { label: t("actions.undo"), onClick: undo },
        });
      },
    }),
    uploadPhoto: useLinkAction({
      ...shared,
      write({ personId, file }: { personId: string; file: File }, attempt) {
        // The photo goes as form data, since a file can't be part of a JSON body.
        const form = new FormData();
        form.append("file", file);
        return linkClient.post(`${path}/${personId}/photo`, form, attempt);
      },
    }),
    photoLink: useWrite({
      failure,
      write: async (personId: string, attempt) =>
        readAnswer(record({ url: text }), await linkClient.post(`${path}/${personId}/photo-link`, {}, attempt)),
    }),
  };
}
