/*
 * Lists the service areas of one vendor profile and lets them be added and removed. Reading goes
 * through a query; both writes go to the same path and then refresh what lies under VENDORS_PATH,
 * so the list is never patched by hand. The profile must have been saved before, since its id is
 * part of the path.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { PLACE_LEVELS, serviceAreasPath, serviceAreasQuery, VENDORS_PATH, type ServiceArea } from "./vendor";
import { Rows, ServiceAreaRow } from "./vendor-parts";

/**
 * A new area has no id yet; the rows read from the query carry one, and removal needs it.
 */
type Draft = Omit<ServiceArea, "id">;

export function ServiceAreasSection({ profileId }: { profileId: string }) {
  const { t } = useTranslation("marketplace");
  const areas = useQuery(serviceAreasQuery(profileId));
  const path = serviceAreasPath(profileId);
  // Spread into both writes, so that adding and removing refresh and fail alike.
  const outcome = { refreshes: { path: VENDORS_PATH }, failure: t("errors.generic") };
  // Kept outside the form because the form is cleared after each submit and would fall back to
  // "country".
  const [level, setLevel] = useState<Draft["placeLevel"]>("country");

  const add = useWrite({
    ...outcome,
    write({ placeLevel, name, countryCode }: Draft, attempt) {
      // Spaces around the name are cut, so " Kent " is sent as "Kent". A blank country code
      // becomes undefined instead of an empty string.
      const body = { place_level: placeLevel, name: name.trim(), country_code: countryCode.trim() || undefined };
      return apiClient.post(path, body, attempt);
    },
    // The level just used becomes the form's initial value, so several areas of one level can be
    // added in a row.
    onSuccess: (_, { placeLevel }) => setLevel(placeLevel),
  });
  // Started with the whole area: the question shows its name and the request needs its id.
  const remove = useWrite({
    ...outcome,
    write: (area: ServiceArea) => apiClient.delete(`${path}/${area.id}`),
    confirm: ({ name }) => ({
      title: t("manage.serviceAreas.removeConfirm"),
      message: name,
      confirmLabel: t("common:remove"),
      tone: "danger",
    }),
  });

  // While a removal runs, the remove buttons of all rows are disabled. The country code is cleaned
  // to two capitals, so " gbr" becomes "GB". The dialog that asks before a removal has to be
  // rendered here, as useWrite only hands it over.
  return (
    <Card
      title={t("manage.serviceAreas.title")}
      subtitle={t("manage.serviceAreas.subtitle")}
      contentClassName="tw:flex tw:flex-col tw:gap-6"
    >
      <LoadState of={areas}>
        {(rows) => (
          <Rows empty={t("manage.serviceAreas.empty")}>
            {rows.map((area) => (
              <ServiceAreaRow
                key={area.id}
                area={area}
                action={
                  <Button variant="tertiary" size="sm" disabled={remove.isPending} onClick={() => remove.start(area)}>
                    {t("common:remove")}
                  </Button>
                }
              />
            ))}
          </Rows>
        )}
      </LoadState>
      <Form<Draft> initialValues={{ placeLevel: level, name: "", countryCode: "" }} onSubmit={add} clearsOnSubmit>
        {({ values }) => (
          <>
            <div className="tw:grid tw:items-start tw:gap-3 tw:sm:grid-cols-3">
              <SelectField
                name="placeLevel"
                label={t("manage.serviceAreas.level")}
                options={PLACE_LEVELS.map((value) => ({ value, label: t(`placeLevel.${value}`) }))}
              />
              <TextField name="name" label={t("manage.serviceAreas.namePlaceholder")} />
              <TextField
                name="countryCode"
                label={t("manage.serviceAreas.countryCodePlaceholder")}
                clean={(typed) => typed.trim().toUpperCase().slice(0, 2)}
              />
            </div>
            <SubmitButton variant="tertiary" disabled={!values.name.trim()}>
              {t("manage.serviceAreas.add")}
            </SubmitButton>
          </>
        )}
      </Form>
      {remove.dialog}
    </Card>
  );
}
