import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import type { PanelProps } from "../panels";
import { useSiteWrite } from "../saving/useSiteWrite";
import { collectionsPath, collectionsQuery } from "../site-queries";
import { useSiteEventMutations } from "../useSiteEventMutations";
import { WebsiteBuilderService } from "../website-builder-service";

const TYPE = "external_events";

interface TicketLinkAdderProps extends Pick<PanelProps, "brandId" | "goTo"> {
  siteId: string;
}

/** Adds an event by the address at which its tickets are sold, here or elsewhere. */
export function TicketLinkAdder({ brandId, siteId, goTo }: TicketLinkAdderProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "events.link" });
  const { addEventFromLink } = useSiteEventMutations(brandId, siteId);
  const lists = useQuery(collectionsQuery(brandId, siteId));
  const openEntry = (collectionId: string, newExternalUrl: string) => goTo("content", { collectionId, newExternalUrl });

  const makeList = useSiteWrite({
    brandId,
    siteId,
    kind: "collections",
    write: (_url: string, attempt) => {
      const list = { collection_type: TYPE, name: t("listName") };
      return WebsiteBuilderService.createCollection(brandId, siteId, list, attempt);
    },
    confirm: { title: t("createListTitle"), message: t("createListBody"), confirmLabel: t("createList") },
    refreshes: { path: collectionsPath(brandId, siteId) },
    onSuccess: ({ id }, url) => openEntry(id, url),
  });

  async function add(link: string) {
    const { kind, externalUrl } = await addEventFromLink(link).catch((failure: unknown) => {
      throw new ShownFailure(claimFailure(failure) ?? t("failed"), { field: "link" });
    });
    if (kind !== "external") return;
    const list = lists.data?.find(({ collectionType }) => collectionType === TYPE);
    if (list) openEntry(list.id, externalUrl);
    else makeList.start(externalUrl);
  }

  return (
    <section aria-label={t("title")} className="tw:border-t tw:border-line tw:pt-4">
      <h3 className="tw:m-0 tw:mb-3 tw:text-base tw:font-semibold">{t("title")}</h3>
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
      {makeList.dialog}
    </section>
  );
}
