/*
 * Lays out what happens after a purchase and how many entries a listing page holds. The fields
 * keep nothing here and belong to the surrounding form by their names.
 */
import { useTranslation } from "react-i18next";
import { SiteField } from "@/kernel/site-widgets/SiteField";
import { NumberField, RadioField, TextAreaField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";

export function EmbedBehaviorTab() {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "behavior" });
  // Each choice of successMode brings its own field. The message and the address are stored under
  // separate names, so filling in one doesn't overwrite the other.
  return (
    <>
      <Card title={t("afterPurchase")}>
        <RadioField
          name="successMode"
          options={[
            {
              value: "message",
              label: t("showMessage"),
              component: (
                <TextAreaField
                  name="successMessage"
                  aria-label={t("message")}
                  placeholder={t("messagePlaceholder")}
                  hint={t("messageHint")}
                  rows={3}
                />
              ),
            },
            {
              value: "redirect",
              label: t("redirect"),
              component: (
                <SiteField
                  name="successRedirectUrl"
                  aria-label={t("redirectAddress")}
                  placeholder="https://www.example.com/thank-you"
                  hint={t("redirectHint")}
                />
              ),
            },
          ]}
        />
      </Card>
      <Card title={t("listing")}>
        <NumberField name="listingPerPage" label={t("perPage")} className="tw:max-w-32" />
      </Card>
    </>
  );
}
