/*
 * Builds the write actions for somebody who opens an advance by link: saving, completing and
 * adding files to its sections, keeping the party, asking for more, inviting a teammate and
 * answering contracts. Every hook takes the link's token and derives the request paths from it.
 * Most of them spread one shared helper's result into `useLinkAction`, so that they work on the
 * same cached page and word their failures alike. Where an action gives `isDone`, it is judged by
 * what a page holds, not by the write's own answer.
 */
import { ReadPerson, type AllowanceRequest, type PartyAddition, type PartyPerson } from "@/artists/advancing";
import type { PersonChange } from "@/artists/PersonFormModal";
import { useAdvancePlanErrors } from "@/artists/useAdvancePlanErrors";
import { useAdvancePlanLabels } from "@/artists/useAdvancePlanLabels";
import { useAdvancingLabels } from "@/artists/useAdvancingLabels";
import { linkClient } from "@/kernel/api/api-client";
import { failureCode } from "@/kernel/api/failures";
import { list, readAnswer, record } from "@/kernel/api/record";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { queryClient } from "@/kernel/cache/query-client";
import { useWrite } from "@/kernel/form/useWrite";
import { useContractAnswers } from "../contract/signed-contract";
import { saveFields, useLinkAction } from "../useLinkAction";
import { advanceLinkPath, advanceLinkQuery, type AdvancePage, type AdvanceSection } from "./advance-link";

/**
 * Gives the options that the link actions here have in common: the page's query and the wording of
 * a failed write.
 */
function useShared(token: string) {
  const { t } = useAdvancingLabels();
  const errorText = useAdvancePlanErrors();
  const link = advanceLinkQuery(token);
  function failure(cause: unknown) {
    // Only the `signed_off` code gets a text of its own, since that one names the organiser.
    if (failureCode(cause) !== "signed_off") return errorText.forWrite(cause);
    // Only the event's team can reopen it.
    const view = queryClient.getQueryData(link.queryKey);
    // Read from the cache at the moment of the failure, without a request. If no page is cached,
    // the link isn't active or the page has no organiser, the name is undefined and the text gets
    // an empty string.
    const organiser = view?.state === "active" ? view.page.organiser?.name : undefined;
    return { signed_off: t("portal.signedOff", { organiser: organiser ?? "" }) };
  }
  return { link, failure };
}

/**
 * Wraps a file under the field `file`. The form is new on each call, so a caller may append
 * further fields before sending it.
 */
function formWith(file: File): FormData {
  const form = new FormData();
  form.append("file", file);
  return form;
}

interface SectionChange {
  section: AdvanceSection;
  /**
   * New texts by field name. The request sends these alone, also when the section is completed
   * with them.
   */
  fields: Record<string, string>;
  /** All fields as they were when the editing began, and the version of that time. */
  seen: Record<string, string>;
  version: number;
  /** The section is complete with this, so all of it has to be as it was read. */
  completes: boolean;
}

interface SectionCompletion {
  section: AdvanceSection;
  /** The fields as they stood on the page. */
  read: Record<string, string>;
}

export function useAdvanceSectionActions(token: string) {
  const { t } = useAdvancingLabels();
  const shared = useShared(token);
  // The key is encoded so that it stays one path segment: `a/b` becomes `a%2Fb`.
  const pathOf = ({ key }: AdvanceSection) => `${advanceLinkPath(token)}/sections/${encodeURIComponent(key)}`;
  // Finds the section by key in the page it is given, because the section in an action's input may
  // be older. Undefined when the page has none.
  const nowIn = ({ sections }: AdvancePage, { key }: AdvanceSection) => sections.find((each) => each.key === key);
  return {
    save: useLinkAction({
      ...shared,
      // With `fields` {a: "2"} and `seen` {a: "1", b: "x"}, a plain save passes only `a` as
      // `changes`, while a completing one passes both `a` and `b`. The patch holds just `a` either
      // way.
      write: ({ section, fields, seen, version, completes }: SectionChange, attempt) =>
        saveFields({
          link: shared.link,
          changes: completes ? seen : fields,
          seen,
          version,
          nowIn: (page) => nowIn(page, section),
          // The version sent is the one that `saveFields` hands in, not the input's `version` read
          // directly.
          send: (expected_version) => linkClient.patch(pathOf(section), { fields, expected_version }, attempt),
        }),
      // Compares only the fields that were sent, so an edit to another field of the section
      // doesn't make this save look undone. A field the page lacks counts as empty: clearing a
      // text is done when its field is gone.
      isDone(page, { section, fields }) {
        const now = nowIn(page, section);
        return !!now && Object.entries(fields).every(([name, text]) => (now.fields[name] ?? "") === text);
      },
    }),
    complete: useLinkAction({
      ...shared,
      // The team may have changed the set time since it was read.
      goesBy(page, { section, read }: SectionCompletion) {
        // Returns the section's current fields if a text that was read differs now, and undefined
        // if they all agree. A section that is gone counts as having no fields, so any non-empty
        // text that was read then differs.
        const now = nowIn(page, section)?.fields ?? {};
        return Object.entries(read).some(([name, text]) => (now[name] ?? "") !== text) ? now : undefined;
      },
      write: ({ section }: SectionCompletion, attempt) => linkClient.post(`${pathOf(section)}/complete`, {}, attempt),
      isDone: (page, { section }) => !!nowIn(page, section)?.contactComplete,
      success: t("portal.completed"),
    }),
    upload: useLinkAction({
      ...shared,
      write({ section, file, isSensitive }: { section: AdvanceSection; file: File; isSensitive: boolean }, attempt) {
        const form = formWith(file);
        // Sent only when it applies; otherwise the field is absent, not "0".
        if (isSensitive) form.append("sensitive", "1");
        return linkClient.post(`${pathOf(section)}/files`, form, attempt);
      },
      // The name alone proves nothing, as a file of that name may have been there before. If
      // `section` already lists `plan.pdf` with id 1, a second `plan.pdf` is done only once the
      // page shows that name with another id. The input's section therefore has to be the one from
      // before the upload.
      isDone: (page, { section, file }) =>
        !!nowIn(page, section)?.files.some(
          ({ id, name }) => name === file.name && !section.files.some((before) => before.id === id),
        ),
      success: t("portal.fileAdded"),
    }),
  };
}

export function usePartyActions(token: string) {
  const { t } = useAdvancePlanLabels();
  const shared = useShared(token);
  const path = `${advanceLinkPath(token)}/party`;
  return {
    previewParty: useWrite({
      failure: shared.failure,
      unclear: t("common:failures.unreachable"),
      // Uses `useWrite` directly and takes only the shared failure wording: the result is the list
      // of people read from the answer.
      write: async (pasted: string) =>
        readAnswer(record({ people: list(ReadPerson) }), await linkClient.post(`${path}/preview`, { text: pasted }))
          .people,
    }),
    addPeople: useLinkAction({
      ...shared,
      // The key comes with the input, so sending the same addition again carries the same key. One
      // made here would differ on each try.
      write: ({ people, requestKey }: PartyAddition) =>
        linkClient.post(path, { people }, { headers: requestKeyHeader(requestKey) }),
      success: (_, { people }) => t("party.added", { count: people.length }),
    }),
    updatePerson: useLinkAction({
      ...shared,
      // `expected_version` follows the spread, so nothing in the draft can override it.
      write: ({ personId, draft, version }: PersonChange, attempt) =>
        linkClient.patch(`${path}/${personId}`, { ...draft, expected_version: version }, attempt),
      success: t("party.saved"),
    }),
    removePerson: useLinkAction({
      ...shared,
      write: ({ id, version }: PartyPerson) =>
        linkClient.delete(`${path}/${id}`, { params: { expected_version: version } }),
      // Absence is the proof, so somebody who is already gone counts as removed.
      isDone: ({ party }, { id }) => !party.people.some((each) => each.id === id),
      confirm: ({ name }) => ({
        title: t("party.removeTitle", { name }),
        message: t("party.removeBody"),
        confirmLabel: t("actions.remove"),
        tone: "danger",
      }),
      success: t("party.removed"),
    }),
  };
}

interface Ask {
  kind: string;
  quantity: number;
  reason: string;
  /** The dialog's: an ask that is changed after a lost answer doesn't count twice. */
  request_key: string;
}

export function useAskForMore(token: string) {
  const { t } = useAdvancePlanLabels();
  return useLinkAction({
    ...useShared(token),
    // The whole ask is the body, so its key goes out both there and by way of the header helper.
    write: (ask: Ask) =>
      linkClient.post(`${advanceLinkPath(token)}/asks`, ask, { headers: requestKeyHeader(ask.request_key) }),
    success: t("portal.asks.sent"),
  });
}

export function useWithdrawAsk(token: string) {
  const { t } = useAdvancePlanLabels();
  return useLinkAction({
    ...useShared(token),
    write: ({ id }: AllowanceRequest, attempt) =>
      linkClient.post(`${advanceLinkPath(token)}/asks/${id}/withdraw`, {}, attempt),
    // The request must be listed as `withdrawn`. Unlike a removed person, one that is missing from
    // the list doesn't count as done.
    isDone: ({ allowances }, { id }) => allowances.requests.some((ask) => ask.id === id && ask.status === "withdrawn"),
    success: t("portal.asks.withdrawn"),
  });
}

interface Teammate {
  name: string;
  email: string;
  role: string;
}

export function useInviteTeammate(token: string) {
  const { t } = useAdvancePlanLabels();
  return useLinkAction({
    ...useShared(token),
    write: (teammate: Teammate, attempt) => linkClient.post(`${advanceLinkPath(token)}/teammates`, teammate, attempt),
    success: (_, { name }) => t("portal.invite.sent", { name }),
  });
}

/**
 * Posts to the link's own `files` path, so the file belongs to no section and carries no
 * `sensitive` field.
 */
export const useFileForOrin = (token: string) =>
  useLinkAction({
    ...useShared(token),
    write: (file: File, attempt) => linkClient.post(`${advanceLinkPath(token)}/files`, formWith(file), attempt),
  });

export const usePortalContractActions = (token: string) =>
  useContractAnswers({
    link: advanceLinkQuery(token),
    contractsOf: ({ contracts }) => contracts,
    pathOf: ({ id }) => `${advanceLinkPath(token)}/contracts/${id}`,
  });
