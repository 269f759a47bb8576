/*
 * Builds the one form that serves both editing a brand and making one, the presence of a brand
 * deciding which. Stored values enter through toBrandValues, are checked by validateBrand and
 * leave through toBrandSave as attributes for the caller's onSubmit. When editing, the form also
 * gets a draft place for that brand and a way to fetch its present values with a stale time of
 * zero, past the cache. Sections that work on a brand's id appear only once there is a brand.
 */
import { useTranslation } from "react-i18next";
import { BrandPaymentMethodSection } from "@/banking/BrandPaymentMethodSection";
import type { Brand } from "@/kernel/brands/brand";
import { brandQuery } from "@/kernel/brands/brand-service";
import { queryClient } from "@/kernel/cache/query-client";
import { CreateBar } from "@/kernel/form/CreateBar";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useAppSelector } from "@/kernel/store/store";
import { MetaPixelsSection, TrackingPixelsSection } from "@/marketing/brand-pixel-sections";
import { usesMarketingPlatformPixels } from "@/marketing/brand-pixels-ownership";
import { ShopifySection } from "../ShopifySection";
import { BANK_ACCOUNT, neededAtFirst, neededWithBank, toBrandSave, toBrandValues, validateBrand } from "./brand-values";
import { BusinessSection, PayoutSection } from "./business-sections";
import { NameSection } from "./NameSection";
import { AdvancedSection, SeatMapsSection, SupportSection } from "./option-sections";

interface BrandFormProps {
  /** The brand to edit; without one, a new brand is made. */
  brand?: Brand;
  /**
   * The id goes out as parentId with edits as well as with a new brand. The country is only a
   * starting value: under a parent in "au", a new brand starts with "au".
   */
  parent?: Pick<Brand, "id" | "country"> | null;
  submitLabel: string;
  onSubmit: (attributes: object) => Promise<unknown>;
}

/**
 * On submit the needed extras are spread before the changes, so a field found in both takes its
 * value from the changes.
 */
export function BrandForm({ brand, parent, submitLabel, onSubmit }: BrandFormProps) {
  const { t } = useTranslation("brands");
  const isVlDomain = useAppSelector(({ shared }) => shared.isVlDomain);
  // Serves both as the initial values and, in validation, as the state before editing.
  const saved = toBrandValues(brand ?? { country: parent?.country });
  return (
    <Form
      initialValues={saved}
      draftPlace={brand && `brand-settings/${brand.id}`}
      undivided={[BANK_ACCOUNT, ["addressLine1", "addressLine2", "zip", "brandCity", "brandState"]]}
      now={
        brand && (async () => toBrandValues(await queryClient.fetchQuery({ ...brandQuery(brand.id), staleTime: 0 })))
      }
      validate={(values) => validateBrand(values, { t, isVlDomain, saved })}
      onSubmit={(values, { changes }) =>
        onSubmit(
          toBrandSave(
            { ...(brand ? neededWithBank(values, changes, brand) : neededAtFirst(values)), ...changes },
            parent?.id,
            values.country,
          ),
        )
      }
    >
      <NameSection isNew={!brand} isVlDomain={isVlDomain} />
      <BusinessSection brand={brand} isVlDomain={isVlDomain} />
      <PayoutSection brand={brand} />
      {brand && <BrandPaymentMethodSection brandId={brand.id} />}
      {brand && !usesMarketingPlatformPixels(brand) && (
        <>
          <MetaPixelsSection brand={brand} />
          <TrackingPixelsSection brand={brand} />
        </>
      )}
      <AdvancedSection brand={brand} />
      {brand && <ShopifySection type="brand" id={brand.id} />}
      <SeatMapsSection />
      {!isVlDomain && <SupportSection closed={!!brand} />}
      {brand ? <SaveBar saveLabel={submitLabel} /> : <CreateBar>{submitLabel}</CreateBar>}
    </Form>
  );
}
