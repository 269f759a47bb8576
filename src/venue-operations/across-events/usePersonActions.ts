/*
 * Gives the writes for one person of a brand: saving skills, confirming a minimum age, and sending
 * or stopping the links to their page. The two profile writes both go through saveProfile, each
 * with its own field and the version that the caller passes, and then put the returned profile
 * into the cached person. The two link writes leave the cache to the shared refresh.
 */
import { useWrite } from "@/kernel/form/useWrite";
import { queryClient } from "@/kernel/cache/query-client";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import {
  peoplePath,
  personQuery,
  saveProfile,
  sendPageLink,
  stopPageLinks,
  type PersonDetail,
  type PersonProfile,
} from "./people";

/** What the team keeps of somebody, and the page that they get. */
export function usePersonActions(brandId: string, personRef: string) {
  const { t, errorText } = usePeopleLabels();
  const plan = { refreshes: { path: peoplePath(brandId) }, failure: (failure: unknown) => errorText(failure) };
  // Swaps the profile and keeps the rest of the cached person. Without a profile in the answer
  // nothing is written, and where the person isn't cached the updater returns undefined, which
  // creates no entry.
  const onSuccess = (profile?: PersonProfile) =>
    profile &&
    queryClient.setQueryData(
      personQuery(brandId, personRef).queryKey,
      (person: PersonDetail | undefined) => person && { ...person, profile },
    );
  return {
    updateSkills: useWrite({
      ...plan,
      write: ({ skills, version }: { skills: string[]; version: number }, attempt) =>
        saveProfile(brandId, personRef, { skills, expected_version: version }, attempt),
      success: t("toasts.skillsSaved"),
      onSuccess,
    }),
    confirmAge: useWrite({
      ...plan,
      write: ({ minimumAge, version }: { minimumAge: number; version: number }, attempt) =>
        saveProfile(brandId, personRef, { minimum_age: minimumAge, expected_version: version }, attempt),
      success: t("toasts.ageConfirmed"),
      onSuccess,
    }),
    sendLink: useWrite({
      ...plan,
      isLetter: true,
      write: (_: void, attempt) => sendPageLink(brandId, personRef, attempt),
      success: t("toasts.linkSent"),
    }),
    stopLinks: useWrite({
      ...plan,
      write: (_: void, attempt) => stopPageLinks(brandId, personRef, attempt),
      success: t("toasts.linkStopped"),
      confirm: {
        title: t("person.stopLinksTitle"),
        message: t("person.stopLinksBody"),
        confirmLabel: t("person.stopLinks"),
        tone: "danger",
      },
    }),
  };
}
