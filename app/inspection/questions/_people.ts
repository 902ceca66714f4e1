import { $, Brel, type ServerRecord, VekApi } from 'core';
import { text } from 'kit';

interface PeopleOptions {
  title: string;
  /** Tells the page's choices apart. */
  key: string;
  isMulti?: boolean;
  /** Whose own people come first. */
  department_id: string;
  /** Whom the row names until somebody is chosen. In the chooser they aren't ticked. */
  first?: ServerRecord[];
  /** Somebody was chosen. */
  picked?: (users: ServerRecord[]) => void;
}

export interface People {
  choose(): Promise<void>;
  users(): ServerRecord[];
  /** Joined by ",". */
  ids(): string;
}

/** The people whom a row of a form names, each as a chip that a tap takes away. */
export function peopleField(at: string, options: PeopleOptions): People {
  const { title, key, isMulti, department_id, first = [], picked } = options;
  const place = $(at);
  let chosen: ServerRecord[] = [];

  function show(users: ServerRecord[]): void {
    chosen = users;
    const chips = users.map((user) =>
      $('<span class="vek-op checked" tap="" role="button">')
        .text(text(user, 'user_name'))
        .append('<i class="icon-close" aria-label="移除">')
        .on('click', () => keep(chosen.filter((one) => one !== user))),
    );
    place.empty().append(chips);
  }

  /** The chooser goes on from here. */
  function keep(users: ServerRecord[]): void {
    VekApi.data(`choose${key}`, users);
    show(users);
  }

  function pick(users: ServerRecord[]): void {
    keep(users);
    picked?.(users);
  }

  show(first);
  return {
    users: () => chosen,
    ids: () => chosen.map((user) => text(user, 'user_id')).join(),

    async choose() {
      const answer = await Brel.chooseUser({
        title,
        department_id,
        multi: isMulti ? '1' : '0',
        choose_key: key,
        // Each tick counts at once.
        showFooterBtn: false,
        onSingleUserChoose: (_user: ServerRecord, users: ServerRecord[]) => pick(users),
      });
      if (answer) pick(answer.users);
    },
  };
}
