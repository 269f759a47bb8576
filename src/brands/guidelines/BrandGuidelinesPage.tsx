/*
 * Loads a brand's guidelines and edits them in one form with a single save bar. A save checks the
 * font licences, reads the server's present guidelines, lays the edits over them and sends the
 * result. The answer goes into the query cache, from which the page is drawn. The public page's
 * section stands outside the form because it saves by itself.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { ShownFailure } from "@/kernel/api/failures";
import { readSaved } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { patchQuery } from "@/kernel/cache/patch";
import { Form } from "@/kernel/form/Form";
import { layOver } from "@/kernel/form/form-values";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import {
  BrandGuidelines,
  brandKitFontsKey,
  guidelinesPath,
  guidelinesQuery,
  readGuidelines,
} from "../brand-guidelines";
import { BrandAssetsTab, BrandColoursTab, BrandIdentityTab, BrandTypographyTab } from "./guideline-groups";
import { needsLicence, toGuidelinesBody, valuesOf, type GuidelinesValues } from "./guidelines";
import { PublicPageSection } from "./PublicPageSection";

const STACK = "tw:flex tw:flex-col tw:gap-4";

export function BrandGuidelinesPage() {
  const { t } = useTranslation("brandGuidelines");
  const brandId = useOpenBrand().id;
  // One query object serves both the reading and the cache patch, so the two can't drift to
  // different keys.
  const query = guidelinesQuery(brandId);
  const guidelines = useQuery(query);

  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", GuidelinesValues>) {
      // The check runs before any request, so a refused save changes nothing on the server. It
      // stops at the first font concerned, and a name of mere spaces is replaced by the "unnamed"
      // text.
      const unconfirmed = values.typography.find(needsLicence);
      if (unconfirmed) {
        const name = unconfirmed.name.trim() || t("typography.unnamedFont");
        throw new ShownFailure(t("typography.licenceRequiredSummary", { name }));
      }
      // The cached guidelines are not refetched by themselves and may be old, so the save starts
      // from a fresh read. `saved` is what the form began from and `values` what it holds now;
      // together they tell an edit from an untouched field.
      const now = await readGuidelines(brandId);
      // The email mode has no field in this form, so it is passed on from the fresh read.
      const body = toGuidelinesBody(layOver(valuesOf(now), saved, values), now.whiteLabelEmailMode);
      const answer = await apiClient.put(guidelinesPath(brandId), body);
      // When the answer yields no saved guidelines, they are read once more, so that `onSuccess`
      // has a whole record to cache.
      return readSaved(BrandGuidelines, answer, undefined) ?? readGuidelines(brandId);
    },
    // An answer may lack the public page. The cached one is kept then; otherwise the switch below
    // would show sharing as off after saving, say, a colour.
    onSuccess: (saved) =>
      patchQuery<BrandGuidelines>(query.queryKey, (before) => ({
        ...saved,
        publicPage: saved.publicPage ?? before?.publicPage ?? null,
      })),
    refreshes: { queryKey: brandKitFontsKey(brandId) },
    success: t("toast.saved"),
    failure: t("toast.saveFailed"),
  });

  return (
    <DashboardSectionShell width="focused" title={t("title")} subtitle={t("subtitle")}>
      <LoadState of={guidelines} failedTitle={t("errors.loadFailed")}>
        {(saved) => (
          <>
            <Form
              initialValues={valuesOf(saved)}
              draftPlace={guidelinesPath(brandId)}
              onSubmit={(values, { saved: before }) => save({ values, saved: before })}
              aria-label={t("title")}
            >
              <CollapsibleCard
                title={t("tabs.identity")}
                contentClassName={STACK}
                data-walkthrough="brand-guidelines-header"
              >
                <BrandIdentityTab />
              </CollapsibleCard>
              <CollapsibleCard title={t("tabs.colours")} contentClassName={STACK}>
                <BrandColoursTab />
              </CollapsibleCard>
              <CollapsibleCard title={t("tabs.typography")} contentClassName={STACK}>
                <BrandTypographyTab />
              </CollapsibleCard>
              <CollapsibleCard title={t("tabs.assets")} contentClassName={STACK}>
                <BrandAssetsTab />
              </CollapsibleCard>
              <SaveBar saveLabel={t("save")} walkthroughId="brand-guidelines-save" />
            </Form>
            <CollapsibleCard
              title={t("tabs.publicPage")}
              contentClassName={STACK}
              data-walkthrough="brand-guidelines-public-page"
            >
              <PublicPageSection brandId={brandId} state={saved.publicPage} />
            </CollapsibleCard>
          </>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}
