import { keepPreviousData, useMutation, useQuery } from "@tanstack/react-query";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import type { Brand } from "@/kernel/brands/brand";
import { brandKeys, getBrands } from "@/kernel/brands/brand-service";
import { apiClient } from "@/kernel/api/api-client";
import { failureMessage, fieldErrorsOf } from "@/kernel/api/failures";
import { ADD_EVENT } from "@/kernel/events/events-state";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { FormControl } from "@/kit/form/FormControl";
import { FormDialog } from "@/kit/form/FormDialog";
import { Input } from "@/kit/inputs/Input";
import { Select } from "@/kit/select/Select";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { normalizeEventResource, type EventResource } from "@/kernel/events/event";

async function importPlxPerformance(brandId: string, performanceCode: string) {
  const path = `v1/plx/brand/${brandId}/performances`;
  const { data } = await apiClient.post<{ data: EventResource }>(path, { attributes: { performanceCode } });
  return normalizeEventResource(data.data);
}

const toOption = ({ id, displayName }: Brand) => ({ value: id, label: displayName });

/** Makes an event of a performance that is run in the outside ticketing system. */
export function EventImpotFromPlxModal({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("events");
  const id = useId();
  const dispatch = useAppDispatch();
  const navigate = useNavigate();
  const selected = useAppSelector((state) => state.brands.selected);
  const [brand, setBrand] = useState(selected ? toOption(selected) : null);
  const [code, setCode] = useState("");
  const [typed, setTyped] = useState("");
  const [wasTried, setWasTried] = useState(false);

  const search = useDebouncedValue(typed, 300);
  const brands = useQuery({
    queryKey: [...brandKeys.list, search],
    queryFn: async () => (await getBrands({ search_query: search })).data.map(toOption),
    placeholderData: keepPreviousData,
  });
  const importing = useMutation({
    mutationFn: (brandId: string) => importPlxPerformance(brandId, code.trim()),
    onSuccess(event) {
      dispatch(ADD_EVENT(event));
      return navigate(`/event/${event.id}/details`);
    },
  });
  const refusal = fieldErrorsOf(importing.error)?.performanceCode;
  const failure = importing.error ?? brands.error;
  const required = wasTried && t("common:required");

  return (
    <FormDialog
      isOpen
      size="sm"
      title={t("list.importFromPlx")}
      submitLabel={t("plxImport.submit")}
      isSubmitting={importing.isPending}
      failure={failure && !refusal && failureMessage(failure)}
      onClose={onClose}
      onSubmit={() => {
        setWasTried(true);
        if (brand && code.trim()) importing.mutate(brand.value);
      }}
    >
      <FormControl
        required
        label={t("plxImport.performanceCode")}
        htmlFor={`${id}-code`}
        error={code.trim() ? refusal : required}
      >
        <Input id={`${id}-code`} data-autofocus value={code} onChange={({ target }) => setCode(target.value)} />
      </FormControl>
      <FormControl required label={t("container.brand")} htmlFor={`${id}-brand`} error={!brand && required}>
        <Select
          id={`${id}-brand`}
          isSearchable
          filterOptions={false}
          isLoading={brands.isFetching}
          options={brands.data ?? []}
          value={brand}
          onChange={setBrand}
          onSearchChange={setTyped}
        />
      </FormControl>
    </FormDialog>
  );
}
