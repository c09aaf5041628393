interface Named {
  id: number
  name?: string
  email?: string
}

export const userName = ({ id, name }: Named) => name || `User #${id}`

/** Tells apart two people of one name. */
export const nameAndEmail = (user: Named) => (user.email ? `${userName(user)} (${user.email})` : userName(user))
