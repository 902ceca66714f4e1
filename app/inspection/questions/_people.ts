import { $, Brel, definePage, type ServerRecord, VekApi } from 'core';
import { text } from 'kit';

interface PeopleOptions {
  title: string;
  /** Tells the choices of this field from those of the page's other fields. */
  key: string;
  isMulti?: boolean;
  /** The store or office whose people come first in the chooser. */
  department_id: string;
  /** The people in the row until somebody is chosen. They aren't ticked in the chooser. */
  first?: ServerRecord[];
  /** Called when somebody was chosen. */
  picked?: (users: ServerRecord[]) => void;
}

export interface People {
  choose(): Promise<void>;
  users(): ServerRecord[];
  /** The ids of the chosen people, joined by ",". */
  ids(): string;
}

/** A row of a form with people, each as a chip that a tap takes away. */
export function peopleField(at: string, options: PeopleOptions): People {
  const { title, key, isMulti, department_id, first = [], picked } = options;
  const place = $(at);
  let chosen: ServerRecord[] = [];
  definePage({ dropPerson: (drop: () => void) => drop() });

  function show(users: ServerRecord[]): void {
    chosen = users;
    const chips = users.map((user) =>
      $('<span class="vek-op checked" tap="dropPerson" role="button">')
        .text(text(user, 'user_name'))
        .append('<i class="icon-close" aria-label="移除">')
        .data('record', () => keep(chosen.filter((one) => one !== user))),
    );
    place.empty().append(chips);
  }

  /** Keeps the chosen people where the chooser finds them, because it begins with them. */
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
        // Each tick counts at once, so there is no button to confirm the choice.
        showFooterBtn: false,
        onSingleUserChoose: (_user: ServerRecord, users: ServerRecord[]) => pick(users),
      });
      if (answer) pick(answer.users);
    },
  };
}
