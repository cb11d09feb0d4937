import { createContext, type ReactNode, type RefObject, useContext, useEffect, useState } from 'react';
import type { TextInputInstance } from 'react-native';

interface Link {
  input: RefObject<TextInputInstance | null>;
  setLast: (last: boolean) => void;
}

interface Chain {
  add: (link: Link) => () => void;
  goOn: (from: RefObject<TextInputInstance | null>) => void;
}

const ChainContext = createContext<Chain | null>(null);

/** The text fields of one form, which the keyboard's return key leads through from top to bottom. */
export function FieldChain({ children }: { children: ReactNode }) {
  const [chain] = useState(createChain);
  return <ChainContext value={chain}>{children}</ChainContext>;
}

function createChain(): Chain {
  const links = new Set<Link>();
  let sorting: ReturnType<typeof setTimeout>;

  /** Fields come and go; only their places tell their order. */
  async function inOrder(): Promise<Link[]> {
    const placed = await Promise.all([...links].map(async (link) => ({ link, ...(await placeOf(link)) })));
    return placed.sort((a, b) => a.top - b.top || a.left - b.left).map(({ link }) => link);
  }
  function sortSoon() {
    clearTimeout(sorting);
    sorting = setTimeout(async () => {
      const last = (await inOrder()).at(-1);
      for (const link of links) link.setLast(link === last);
    }, 0);
  }

  return {
    add(link) {
      links.add(link);
      sortSoon();
      return () => {
        links.delete(link);
        sortSoon();
      };
    },
    async goOn(from) {
      const fields = await inOrder();
      const next = fields[fields.findIndex(({ input }) => input === from) + 1];
      next?.input.current?.focus();
    },
  };
}

const placeOf = ({ input }: Link) =>
  new Promise<{ top: number; left: number }>((resolve) => {
    if (!input.current) resolve({ top: 0, left: 0 });
    input.current?.measureInWindow((left, top) => resolve({ top, left }));
  });

/** Lets the way through a form lead to the field, and tells what its return key says and does. */
export function useReturnKey(input: RefObject<TextInputInstance | null>, takesPart: boolean) {
  const chain = useContext(ChainContext);
  const [isLast, setLast] = useState(false);
  useEffect(() => (takesPart ? chain?.add({ input, setLast }) : undefined), [chain, input, takesPart]);
  if (!chain) return null;
  if (isLast) return { enterKeyHint: 'done' } as const;
  return {
    enterKeyHint: 'next',
    // The keyboard stays up on the way to the next field.
    submitBehavior: 'submit',
    onSubmitEditing: () => chain.goOn(input),
  } as const;
}
