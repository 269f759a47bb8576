import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import type { Brand } from "@/kernel/brands/brand";
import { brandKeys, getBrands } from "@/kernel/brands/brand-service";
import { apiClient } from "@/kernel/api/api-client";
import { failureMessage } from "@/kernel/api/failures";
import { ADD_EVENT } from "@/kernel/events/event-actions";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { Select } from "@/kit/select/Select";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { eventKeys } from "@/kernel/events/event-service";
import { normalizeEventResource, type EventResource } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { Field } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";

async function importPlxPerformance(brandId: string, performanceCode: string, attempt: Attempt) {
  const path = `v1/plx/brand/${brandId}/performances`;
  const { data } = await apiClient.post<{ data: EventResource }>(path, { attributes: { performanceCode } }, attempt);
  return normalizeEventResource(data.data);
}

const toOption = ({ id, displayName }: Brand) => ({ value: id, label: displayName });

/** Makes an event of a performance that is run in the outside ticketing system. */
export function EventImpotFromPlxModal({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("events");
  const navigate = useNavigate();
  const selected = useFrameNavigation().viewer.brand;
  const [typed, setTyped] = useState("");

  const search = useDebouncedValue(typed, 300);
  const brands = useQuery({
    queryKey: [...brandKeys.list, search],
    queryFn: async () => (await getBrands({ search_query: search })).data.map(toOption),
    placeholderData: keepPreviousData,
  });
  const initialValues = { performanceCode: "", brand: selected ? toOption(selected) : null };
  const importPerformance = useWrite({
    write: ({ brand, performanceCode }: typeof initialValues, attempt) =>
      importPlxPerformance(brand!.value, performanceCode.trim(), attempt),
    refreshes: ({ brand }) => ({ brandId: brand!.value, queryKey: eventKeys.list }),
    onSuccess(event) {
      ADD_EVENT(event);
      return navigate(`/event/${event.id}/details`);
    },
  });

  return (
    <FormDialog
      size="sm"
      containerId="import-from-plx-modal-body"
      title={t("list.importFromPlx")}
      submitLabel={t("plxImport.submit")}
      initialValues={initialValues}
      onSubmit={importPerformance}
      onClose={onClose}
    >
      <TextField
        name="performanceCode"
        id="scroll-to-import-plx-performance-code"
        label={t("plxImport.performanceCode")}
        required
        isFirst
      />
      <Field<typeof initialValues.brand>
        name="brand"
        id="scroll-to-import-plx-brand"
        label={t("container.brand")}
        hint={brands.error && failureMessage(brands.error)}
        required
      >
        {({ id, value, set }) => (
          <Select
            id={id}
            isSearchable
            filterOptions={false}
            isLoading={brands.isFetching}
            options={brands.data ?? []}
            value={value}
            onChange={set}
            onSearchChange={setTyped}
          />
        )}
      </Field>
    </FormDialog>
  );
}
