// Lists that leave out a row without its identifying field, rather than fail over it.
import { readList } from "@/kernel/api/loose-values";
import { field, optional, parse, UnreadableAnswer, type Schema } from "@/kernel/api/record";
import { pagedQuery, type PagedQuery, type PagedRead } from "@/kernel/cache/queries";

export const rowsOf = <Row>(of: Schema<Row>) =>
  field((value) =>
    readList(value).flatMap((row) => {
      try {
        return [parse(of, row)];
      } catch (failure) {
        // Only a row that can't be read is dropped. Any other failure is thrown on, so that a
        // programming error doesn't pass for a shorter list.
        if (failure instanceof UnreadableAnswer) return [];
        throw failure;
      }
    }),
  );

export function rowPagesQuery<Row>({ of, ...read }: PagedRead<Row>): PagedQuery<Row> {
  const source = pagedQuery({ ...read, of: optional(of) });
  return {
    ...source,
    // Null rows are taken out after the fetch, so a page may hold fewer rows than the server sent.
    async fetchPage(request, signal) {
      const page = await source.fetchPage(request, signal);
      return { ...page, rows: page.rows.filter((row) => row !== null) };
    },
  };
}
