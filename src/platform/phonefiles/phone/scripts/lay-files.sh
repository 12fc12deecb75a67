#!/bin/bash
# Lays the files that the phone's programs expect to find. What is there already stays as it is.
set -u
umask 077                                       # passwords and keys are among them

mkdir -p /tmp/log /data/userdata/{sound,wallpaper,contact-image,ePhoto}
for factory in /data/customfactory /phone/factory; do          # the user's own factory settings go first
    cd $factory 2>/dev/null || continue
    find . -type f | while read -r file; do
        [ ! -s "/config/$file" ] || continue    # an empty one is what a full disk or a power cut has left
        mkdir -p "/config/${file%/*}"
        cp --no-preserve=mode "$file" "/config/$file.new" && mv "/config/$file.new" "/config/$file" ||
            rm -f "/config/$file.new"
    done
done
cd /config/certs || exit

# The phone's own certificate with its key.
device=phonedev/WebServer
if ! { openssl x509 -noout -in $device.pem && openssl pkey -noout -in $device.pem; } 2>/dev/null; then
    said=$(openssl req -x509 -days 7300 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -noenc -config $device.cnf \
        -keyout $device.key -out $device.crt 2>&1) || echo "No certificate: $said" >&2
    cat $device.crt $device.key >$device.new && mv $device.new $device.pem
    rm -f $device.{key,crt,new}
fi

# "phoneca" holds the machine's authorities, "ca" has links to them beside those that the user adds. OpenSSL looks for
# the names HASH.0.
if [ ! phoneca -nt /etc/ssl/certs/ ]; then
    rm -rf phoneca.new
    mkdir -p ca phoneca.new
    find /etc/ssl/certs/ -type l -exec cp -P -t phoneca.new {} +
    find ca -lname '../phoneca/*' -delete
    (cd phoneca.new && printf '../phoneca/%s\0' *.[0-9]) | xargs -0 ln -sf -t ca
    rm -rf phoneca
    mv phoneca.new phoneca
fi
