/*
 * Takes a pasted ticket link and adds its event, or opens a drawer to enter the event by hand.
 * `add` sends the link first, and only the answer "external" leads on to `startEntry`. That finds
 * the website's list for such events, or creates it after a confirmation, and then sets `entry`,
 * which gives the drawer its list and the address to start with.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { TextField } from "@/kit/form/TextField";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { CollectionDrawer } from "../content/CollectionDrawer";
import { useCollectionMutations } from "../content/useCollectionMutations";
import type { PanelProps } from "../editor/panels";
import { collectionsQuery } from "../sites/site-queries";
import type { SiteCollection } from "../sites/site-records";
import { useSiteEventMutations } from "./useSiteEventMutations";

/**
 * Used both to look for the list and to create it, so a list made here is found again for the next
 * link.
 */
const TYPE = "external_events";

/** Adds an event by the address at which its tickets are sold, here or elsewhere. */
export function TicketLinkAdder({ brandId, site }: Pick<PanelProps, "brandId" | "site">) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "events.link" });
  const { addEventFromLink } = useSiteEventMutations(brandId, site.id);
  const { createCollection } = useCollectionMutations(brandId, site.id);
  const lists = useQuery(collectionsQuery(brandId, site.id));
  const { confirm, dialog } = useConfirm();
  // The drawer has something to show only while `list` is set. Closing drops the list but keeps
  // the address, which is the drawer's key: the same instance stays mounted while it closes. A
  // different address changes the key and starts a fresh drawer, without leftovers of the previous
  // entry.
  const [entry, setEntry] = useState<{ url: string; list?: SiteCollection }>();

  // A failure is thrown again with the field "link", so its message belongs to the input. The
  // general text is used when `claimFailure` returns none.
  async function add(link: string) {
    const { kind, externalUrl } = await addEventFromLink(link).catch((failure: unknown) => {
      throw new ShownFailure(claimFailure(failure) ?? t("failed"), { field: "link" });
    });
    // Not awaited, so the form can finish and clear its field while the question or the drawer is
    // still open.
    if (kind === "external") void startEntry(externalUrl);
  }
  // Ends without an entry if the user declines or the list can't be created.
  async function startEntry(url: string) {
    const question = {
      title: t("createListTitle"),
      message: sentences(t("createListBody"), t("createListHint")),
      confirmLabel: t("createList"),
    };
    // If there are several lists of this type, the first is taken. The submit button is disabled
    // until the lists have loaded, as an existing list could otherwise be overlooked and a second
    // one made.
    const list = lists.data?.find(({ collectionType }) => collectionType === TYPE);
    if (list) return setEntry({ url, list });
    if (!(await confirm(question))) return;
    // A failed creation becomes `undefined`, so the promise that `add` ignores isn't rejected by
    // it.
    const made = await createCollection({ collection_type: TYPE, name: t("listName") }).catch(() => undefined);
    if (made) setEntry({ url, list: made });
  }

  // The warning needs both an error and missing data. When a later refetch fails, the lists loaded
  // before are still there and links can be added with them.
  return (
    <Part title={t("title")} aria-label={t("title")} className="tw:border-t tw:border-line tw:pt-4">
      <Form draftName={false} clearsOnSubmit initialValues={{ link: "" }} onSubmit={({ link }) => add(link.trim())}>
        {({ values }) => (
          <>
            <TextField
              name="link"
              aria-label={t("title")}
              hint={t("hint")}
              placeholder={t("placeholder")}
              inputMode="url"
              autoCapitalize="none"
              spellCheck={false}
            />
            <SubmitButton variant="tertiary" disabled={!values.link.trim() || !lists.data}>
              {t("add")}
            </SubmitButton>
          </>
        )}
      </Form>
      {lists.isError && !lists.data && (
        <Callout iconName="warning" role="alert" className="tw:mt-3">
          {t("listsFailed")}
          <Button variant="tertiary" size="xs" isLoading={lists.isFetching} onClick={() => void lists.refetch()}>
            {t("tryAgain")}
          </Button>
        </Callout>
      )}
      <CollectionDrawer
        key={entry?.url}
        brandId={brandId}
        site={site}
        collection={entry?.list}
        firstOpen={entry && { firstFields: { external_url: entry.url } }}
        onClose={() => setEntry(entry && { url: entry.url })}
      />
      {dialog}
    </Part>
  );
}
