// Long answers, which reach a screen in batches while they are still arriving.
import { useQuery } from "@tanstack/react-query";
import type { QueryParams } from "@/kernel/api/address";
import { openJsonStream, STREAM_BATCH_SIZE, StreamStatus } from "@/kernel/api/json-stream";
import { parse, type Schema } from "@/kernel/api/record";
import { keyOfPath } from "@/kernel/cache/refresh";

interface StreamedRead<Row> {
  /** Below "/api/", as for any query. */
  path: string;
  params?: QueryParams;
  /** Where the rows are in the answer; "*" stands for every member: "data.audience.likes.*". */
  node: string;
  of: Schema<Row>;
  /** Gives each row its place in the list, or its member's name, in this field. */
  keyAs?: string;
  batchSize?: number;
}

export interface Batch<Row> {
  rows: Row[];
  status: StreamStatus;
}

/** Hands over full batches, then the rest as DONE or FAILED, and nothing once aborted. Resolves with all rows. */
export async function readStreamed<Row>(
  { path, params, node, of, keyAs, batchSize = STREAM_BATCH_SIZE }: StreamedRead<Row>,
  { signal, onBatch }: { signal?: AbortSignal; onBatch?: (batch: Batch<Row>) => void } = {},
): Promise<Row[]> {
  const rows: Row[] = [];
  let handed = 0;
  function handOver(status: StreamStatus): void {
    if (!signal?.aborted) onBatch?.({ rows: rows.slice(handed), status });
    handed = rows.length;
  }
  function take(value: unknown, at: (string | number)[]): void {
    if (!value || typeof value !== "object") return;
    rows.push(parse(of, keyAs ? { ...value, [keyAs]: at.at(-1) } : value));
    if (rows.length - handed === batchSize) handOver(StreamStatus.DOWNLOADING);
  }
  try {
    await openJsonStream(`/api/${path}`, { params, signal, nodes: { [node]: take } });
  } catch (failure) {
    handOver(StreamStatus.FAILED);
    throw failure;
  }
  handOver(StreamStatus.DONE);
  return rows;
}

interface Received<Row> {
  rows: Row[];
  isWhole: boolean;
}

/** The rows so far. After a failure they stay, with the status FAILED; a whole list stays while it is read again. */
export function useStreamedRead<Row>(read: StreamedRead<Row>) {
  const { data, isError, error, isFetching, refetch } = useQuery<Received<Row>>({
    queryKey: [...keyOfPath(read.path), { kind: "stream", params: read.params, node: read.node }],
    async queryFn({ signal, client, queryKey }) {
      let rows: Row[] = [];
      function show(batch: Batch<Row>): void {
        rows = rows.concat(batch.rows);
        if (batch.rows.length && batch.status !== StreamStatus.DONE)
          client.setQueryData<Received<Row>>(queryKey, (held) => (held?.isWhole ? held : { rows, isWhole: false }));
      }
      return { rows: await readStreamed(read, { signal, onBatch: show }), isWhole: true };
    },
    // A list that was left half read starts again.
    staleTime: ({ state }) => (state.data?.isWhole ? 5 * 60_000 : 0),
    structuralSharing: false,
  });
  const { LOADING, DOWNLOADING, DONE, FAILED } = StreamStatus;
  const status: StreamStatus = data?.isWhole ? DONE : isError ? FAILED : data ? DOWNLOADING : LOADING;
  return { data: data?.rows, status, isError, error, isFetching, refetch };
}
