import {
  SearchField,
  type OptionSource,
  type SearchFieldProps,
  type SearchOption,
} from "@/kernel/pickers/SearchSelect";
import { EventSeriesService, seriesKey } from "./event-series-service";

const toOption = ({ id, name }: { id: string; name: string }): SearchOption => ({ value: id, label: name });

/** A brand's series, for a `SearchSelect` outside a form. */
export const seriesSource = (brandId: string): OptionSource<SearchOption> => ({
  key: seriesKey(brandId, "picker"),
  async search(text, { page }) {
    const { options, hasMore } = await EventSeriesService.pickerOptions(brandId, text, "", page);
    return { options: options.map(toOption), hasMore };
  },
  async find(id) {
    const { selected } = await EventSeriesService.pickerOptions(brandId, "", id, 1, 1);
    return toOption(selected ?? { id, name: `#${id}` });
  },
});

/** Chooses one of a brand's series in a form. Its value is the id, or "". */
export function SeriesField({
  brandId,
  ...field
}: Omit<SearchFieldProps<SearchOption>, "source"> & { brandId: string }) {
  return <SearchField source={seriesSource(brandId)} {...field} />;
}
